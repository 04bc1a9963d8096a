/*
 * Tests the dialog by the text on the page and by what `reconnect` emits. `beforeEach` builds a
 * new dialog and gathers the emitted values in `answers`; `text` waits for the view to settle and
 * gives undefined when no dialog is open.
 */
import { type ComponentFixture, TestBed } from '@angular/core/testing';
import { UIDataService } from '../../service/helper/ui-data.service';
import { ProgressTipDialogComponent } from './progress-tip-dialog.component';

describe('the progress of a long piece of work', () => {
  let fixture: ComponentFixture<ProgressTipDialogComponent>;
  let dialog: ProgressTipDialogComponent;
  let answers: boolean[];

  const text = async () => {
    await fixture.whenStable();
    return document.querySelector('[role=dialog]')?.textContent?.trim();
  };

  beforeEach(() => {
    // The component asks `isSideModePage` while it is being created, so the provider has to be in
    // place before `createComponent`.
    const uiData = { isSideModePage: () => false };
    TestBed.configureTestingModule({ providers: [{ provide: UIDataService, useValue: uiData }] });
    fixture = TestBed.createComponent(ProgressTipDialogComponent);
    fixture.componentRef.setInput('tip', 'gateway.sps_bind_tip.start');
    fixture.componentRef.setInput('confirm', 'common.confirm');
    fixture.autoDetectChanges();
    dialog = fixture.componentInstance;
    answers = [];
    dialog.reconnect.subscribe((needBack) => answers.push(needBack));
  });

  it('shows the step, then the failure, and the step again once that is cleared', async () => {
    dialog.show();
    expect(await text()).toBe('Start config network');
    dialog.setError('gateway.not_support_5g');
    expect(await text()).toContain('5G Wi-Fi');
    dialog.setError('');
    expect(await text()).toBe('Start config network');
  });

  it('tells that the user has read of the failure, not that the page has closed it', async () => {
    // With undefined the default of `setError` applies, so the first round answers true and the
    // second false.
    for (const needBack of [undefined, false]) {
      dialog.setError('gateway.not_support_5g', needBack);
      dialog.show();
      await text();
      document.querySelector<HTMLElement>('[role=dialog] button')?.click();
      expect(await text()).toBeUndefined();
    }
    // The failure of the last round is still set, yet `hide` without an argument emits nothing, so
    // `answers` keeps its two entries.
    dialog.show();
    dialog.hide();
    expect(answers).toEqual([true, false]);
  });
});
