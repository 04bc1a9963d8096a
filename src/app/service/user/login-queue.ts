import { inject } from '@angular/core';
import { Queue } from '../../utils/queue';
import { SignOut } from './sign-out';

/** Does one piece of work after the other. What still waits when its login ends is not done: it gives null. */
export class LoginQueue {
  private readonly signOut = inject(SignOut);
  private readonly queue = new Queue();

  run<T>(work: () => Promise<T>): Promise<T | null> {
    const login = this.signOut.login;
    return this.queue.run(async () => (login === this.signOut.login ? work() : null));
  }
}
