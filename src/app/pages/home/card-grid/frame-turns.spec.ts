/*
 * Checks that urgent steps run before one that joined earlier, and in their own order of joining.
 */
import { FrameTurns } from './frame-turns';

it('lets those in a hurry go first, in the order in which they came', async () => {
  const turns = new FrameTurns();
  const done: string[] = [];
  const stepOf = (name: string) => {
    const step = () => {
      done.push(name);
      turns.leave(step);
    };
    return step;
  };
  // This join already asks for the frame; the urgent ones still come before it fires, so they are
  // merged in front.
  turns.join(stepOf('far away'));
  for (const name of ['first row', 'second row']) turns.join(stepOf(name), true);
  await vi.waitFor(() => expect(done).toEqual(['first row', 'second row', 'far away']));
});
