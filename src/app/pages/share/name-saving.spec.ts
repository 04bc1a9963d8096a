/*
 * Tests `KeptName`, which saves a text when its field is left and shows the right name while
 * answers are out. The rules given to it record each save as an open promise, so a test decides
 * when and how each one is answered. Both kinds of toast end up in `told`.
 */
import { type WritableSignal, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { CustomToastService, type TextCode } from '../../service/custom-toast.service';
import { Visit } from '../../utils/visit';
import { KeptName } from './name-saving';

describe('a name that is saved when its field is left', () => {
  const REFUSED = 2009;
  // One resolver for each save, in the order of the calls. Calling it with a code refuses the
  // save, calling it without one accepts it.
  let answers: ((failure?: TextCode) => void)[];
  let told: TextCode[];
  let visit: Visit;
  let name: KeptName;
  let home: WritableSignal<{ name: string }>;

  beforeEach(() => {
    [answers, told, visit] = [[], [], new Visit()];
    const tell = (code: TextCode) => told.push(code);
    const toast = { showSuccessMessageToast: tell, showErrorToast: tell };
    TestBed.configureTestingModule({
      providers: [{ provide: CustomToastService, useValue: toast }],
    });
    home = signal({ name: 'Home' });
    const rules = {
      saved: () => home().name,
      fault: (text: string) => (text === 'Cabin' ? 'Another has it' : undefined),
      save: () => new Promise<TextCode | undefined>((answer) => answers.push(answer)),
      visit: () => visit,
    };
    name = TestBed.runInInjectionContext(() => new KeptName(rules));
  });

  const write = (text: string) => {
    name.text.set(text);
    name.leave();
  };
  // The timeout lets all promise callbacks run before the test looks at the name.
  const answer = async (place: number, failure?: TextCode) => {
    answers[place](failure);
    await new Promise((done) => setTimeout(done));
  };

  // The replies go by the place of the save, followed by the name to be shown and whether a fault
  // is left.
  it.each<[string, [number, TextCode?][], string, boolean]>([
    ['the last of two', [[0], [1]], 'Hut', false],
    ['the last, though the first is refused', [[0, REFUSED], [1]], 'Hut', false],
    ['the first when the last is refused', [[0], [1, REFUSED]], 'Barn', true],
    [
      'the old one when both are refused',
      [
        [0, REFUSED],
        [1, REFUSED],
      ],
      'Home',
      true,
    ],
  ])('shows %s', async (_, replies, shown, isWrong) => {
    // Written with spaces but expected as "Barn": if "Hut" is refused after that, the name falls
    // back to the trimmed text that was accepted.
    write(' Barn ');
    write('Hut');
    for (const reply of replies) await answer(...reply);
    expect([name.text(), name.saved(), !!name.fault()]).toEqual([shown, shown, isWrong]);
    // Leaving the field again with nothing new typed sends no third save, even after a refusal.
    name.leave();
    expect(answers).toHaveLength(2);
  });

  it('takes nothing from under the finger', async () => {
    write('Barn');
    name.text.set('Hu');
    // The refusal takes "Barn" back from `saved`, but "Hu" is still being typed and stays.
    await answer(0, REFUSED);
    expect([name.text(), name.saved()]).toEqual(['Hu', 'Home']);
    home.set({ name: 'Villa' });
    expect([name.text(), name.saved()]).toEqual(['Hu', 'Villa']);
  });

  it('follows the home, but not to the old name while a new one is on its way', async () => {
    expect(name.text()).toBe('Home');
    home.set({ name: 'Villa' });
    expect(name.text()).toBe('Villa');
    write('Barn');
    // A new object with the old name, as a repeated report would bring; the waiting "Barn" must
    // outlast it.
    home.set({ name: 'Villa' });
    expect([name.text(), name.saved()]).toEqual(['Barn', 'Barn']);
  });

  it('says below it what is wrong, or aloud to who goes at once', () => {
    write('Cabin');
    // A faulty name is not sent at all. The toast comes only when the visit ends, as the notice at
    // the field can't be seen any more.
    expect([name.fault(), told, answers]).toEqual(['Another has it', [], []]);
    visit.unsubscribe();
    expect(told).toEqual(['Another has it']);
  });
});
