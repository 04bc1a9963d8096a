/*
 * Presses the arrows of the rendered sorter on the Kitchen's cards and checks the last four names.
 * Two of these cards are channels of one switch, so a press on either has to move both past the
 * neighbouring device.
 */
import { TestBed } from '@angular/core/testing';
import { TestHome } from '../../../../test-home';
import { NavigatorService } from '../../../service/navigator/navigator.service';
import { CardList } from '../card-list';
import { CardSorterComponent } from './card-sorter.component';

// Both rows start from leak detector, kitchen light, worktop light, coffee machine.
it.each([
  [
    'Move later: Kitchen light',
    ['Sink leak detector', 'Coffee machine', 'Kitchen light', 'Worktop light'],
  ],
  [
    'Move earlier: Worktop light',
    ['Kitchen light', 'Worktop light', 'Sink leak detector', 'Coffee machine'],
  ],
])(
  '"%s" takes the other lights of its switch along, as the saved order does',
  (arrow, expected) => {
    vi.useFakeTimers();
    TestBed.configureTestingModule({ providers: [{ provide: NavigatorService, useValue: {} }] });
    const { home } = new TestHome().open();
    const room = home.getRooms().find(({ name }) => name.endsWith('Kitchen'))!;
    const fixture = TestBed.createComponent(CardSorterComponent);
    // The input is required, so it has to be set before the first change detection reads it.
    fixture.componentRef.setInput('cards', TestBed.inject(CardList).getEquipments(room));
    fixture.detectChanges();
    const buttons = [...(fixture.nativeElement as HTMLElement).querySelectorAll('button')];
    // The click updates the model at once; cards() needs no further rendering.
    buttons.find(({ textContent }) => textContent.trim() === arrow)!.click();
    expect(
      fixture.componentInstance
        .cards()
        .slice(-4)
        .map((card) => card().name),
    ).toEqual(expected);
  },
);
