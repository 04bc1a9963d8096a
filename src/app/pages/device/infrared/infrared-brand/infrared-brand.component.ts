/*
 * Loads the brands of an appliance type from the code library when the page is entered, and sorts
 * them into sections by letter. A tap on a letter scrolls to its section; a tap on a brand opens
 * the test page of the type's panel and passes on the brand and the hub.
 */
import { Component, ElementRef, computed, inject, input, signal } from '@angular/core';
import { panelOfCard } from '../../../../service/device/panel-routes';
import { InfraredService } from '../../../../service/infrared.service';
import type { Brand } from '../../../../service/infrared/code-library';
import { ShareModule } from '../../../share/share.module';
import { VisitedPage } from '../../../share/visited-page';
import { LETTERS, getFirstEnChar } from './index-letter';

/** The brands of a type of appliance; a tap leads to the trial of that brand's remotes. */
@Component({
  selector: 'app-infrared-brand',
  templateUrl: './infrared-brand.component.html',
  styleUrl: './infrared-brand.component.scss',
  imports: [ShareModule],
})
export class InfraredBrandComponent extends VisitedPage {
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly library = inject(InfraredService).library;

  readonly roomId = input('');
  readonly type = input('');
  readonly typeId = input('');
  readonly irDeviceId = input('');

  /** Missing until the library has answered, or has failed to. */
  protected readonly brands = signal<readonly Brand[] | undefined>(undefined);
  protected readonly activeCh = signal('');
  /**
   * The letters are worked out once per brand, not once per section. All 26 sections are there,
   * empty ones too; a brand without a letter, such as "3Point", is in none.
   */
  protected readonly sections = computed(() => {
    const brands = this.brands() ?? [];
    const letters = brands.map(({ name }) => getFirstEnChar(name));
    return LETTERS.map((letter) => ({
      letter,
      brands: brands.filter((_, place) => letters[place] === letter),
    }));
  });

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    // A missing or empty list is asked for again on each entry, so a failed load gets another try;
    // a filled one is kept.
    if (!this.brands()?.length) void this.load();
  }

  protected async load(): Promise<void> {
    const { visit, library } = this;
    const found = library.hasHub(this.irDeviceId())
      ? await library.getDeviceAllBrands(visit, this.typeId())
      : undefined;
    // An empty list stands for "nothing came", as undefined means that the answer is still
    // awaited.
    if (!visit.closed) this.brands.set(found ?? []);
  }

  protected goToPos(letter: string): void {
    this.activeCh.set(letter);
    this.element.querySelector(`#${letter}`)?.scrollIntoView({ block: 'start' });
  }

  /** Under its second name, a panel leaves this page standing beside the home page, too. */
  protected goToBrandDevice({ bid, name }: Brand): void {
    const panel = panelOfCard(this.type());
    if (!panel) return;
    this.navigator.open(`/device/${panel}-test`, {
      roomId: this.roomId(),
      type: this.type(),
      brandId: bid,
      brandName: name,
      typeId: this.typeId(),
      irDeviceId: this.irDeviceId(),
      isTestRC: true,
    });
  }
}
