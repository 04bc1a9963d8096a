/*
 * Renders the title bar with a stubbed room lookup and changes `roomId` on the same instance,
 * because the text depends on the value before.
 */
import { TestBed } from '@angular/core/testing';
import { UIDataService } from '../../service/helper/ui-data.service';
import { VobNavBarComponent } from './vob-nav-bar.component';

it('the title bar shows the room that it was last given', () => {
  const rooms = new Map([['1001', { floorName: '1F', roomName: 'Kitchen' }]]);
  vi.spyOn(TestBed.inject(UIDataService), 'getRoomNameById').mockImplementation((id) =>
    rooms.get(id!),
  );
  const fixture = TestBed.createComponent(VobNavBarComponent);
  const shown = ['1001', '', 'deleted', ''].map((roomId) => {
    fixture.componentRef.setInput('roomId', roomId);
    fixture.detectChanges();
    return (fixture.nativeElement as HTMLElement).querySelector('p')?.textContent;
  });
  // An empty id keeps the last text. An unknown id clears it, the `<p>` disappears, and the empty
  // id after it keeps that.
  expect(shown).toEqual(['1F·Kitchen', '1F·Kitchen', undefined, undefined]);
});
