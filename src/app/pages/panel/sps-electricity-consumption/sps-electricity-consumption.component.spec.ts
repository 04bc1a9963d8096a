/*
 * Runs the page's class against a cloud whose answers the test gives by hand. Each question adds a
 * subject to a list, so a test can answer late or out of order; index 0 is the question asked on
 * entering. Another subject plays the reload of the home.
 */
import { TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { HttpApiService } from '../../../service/api/http-api.service';
import { HomeKnowledge } from '../../../service/home/home-knowledge';
import { NavigatorService } from '../../../service/navigator/navigator.service';
import { SPSElectricityConsumptionComponent } from './sps-electricity-consumption.component';

/**
 * Places in the table of periods, as `changeFilter` takes them.
 */
const WEEK = 0;
const YEAR = 2;

type Answer = { code: number; body: { energy: string } } | null;

/** The page, which has asked for the week, and the cloud's answers to each of its questions. */
function open() {
  const answers: Subject<Answer>[] = [];
  const reloaded = new Subject<void>();
  const queryElectricityConsumption = () => {
    answers.push(new Subject());
    return answers.at(-1);
  };
  TestBed.configureTestingModule({
    providers: [
      { provide: NavigatorService, useValue: {} },
      { provide: HttpApiService, useValue: { queryElectricityConsumption } },
      { provide: HomeKnowledge, useValue: { reloaded } },
    ],
  });
  // Made by hand, as neither template nor chart is needed; the injection context is, because the
  // class calls `inject` in its fields.
  const page = TestBed.runInInjectionContext(() => new SPSElectricityConsumptionComponent());
  page.ionViewDidEnter();
  return { page, answers, reloaded };
}

const used = (...energy: number[]) => ({ code: 200, body: { energy: JSON.stringify(energy) } });

describe('the energy of a socket', () => {
  it('sums up what was used, not the rounded figures', () => {
    const { page, answers } = open();
    expect(page.total()).toBe('-');
    // 0.149 and 0.149 make 0.298, shown as 0.3; rounded one by one they would make 0.2.
    answers[0].next(used(149, 149));
    expect(page.total()).toBe('0.3');
  });

  it('never shows one period under the name of another', () => {
    const { page, answers } = open();
    page.changeFilter(YEAR);
    answers[1].next(used(42_000));
    // The week's answer comes last, but its subscription ended when the year was asked for. If it
    // were still heard, the total would be 1.0.
    answers[0].next(used(1000));
    expect(page.total()).toBe('42.0');
  });

  it('keeps what it shows after a rest until the cloud has told more', () => {
    const { page, answers, reloaded } = open();
    answers[0].next(used(1000));
    reloaded.next();
    expect(page.total()).toBe('1.0');
    // While the state is 'answered', an answer that isn't fresh is dropped before it touches bars
    // or state; otherwise the total would become a dash.
    answers[1].next(null);
    expect(page.total()).toBe('1.0');
    reloaded.next();
    answers[2].next(used(1000, 1500));
    expect(page.total()).toBe('2.5');
  });

  it.each([
    ['no answer', null],
    ['a refusal', { code: 500, body: { energy: '[1000]' } }],
    ['an answer without figures', { code: 200, body: { energy: '' } }],
  ])('has no total after %s, and keeps the picture', (_, answer) => {
    const { page, answers } = open();
    answers[0].next(used(1000));
    // Choosing the same period once more sets the state back to 'asking', so this time the failure
    // is not passed over.
    page.changeFilter(WEEK);
    answers[1].next(answer);
    expect(page.total()).toBe('-');
    expect(page.chart().bars).toHaveLength(1);
  });
});
