/*
 * Keeps the app's permissions in the simulated phone's state, where `check` reads them and
 * `request` adds those that the user grants.
 */
import type { Permission, PermissionsPlugin } from '../permissions';
import { simulatedPhone } from './phone';

export class SimulatedPermissions implements PermissionsPlugin {
  private readonly phone = simulatedPhone();

  async check({ permission }: { permission: Permission }): Promise<{ granted: boolean }> {
    return { granted: this.phone.state.permissions.includes(permission) };
  }

  async request({ permissions }: { permissions: Permission[] }): Promise<{ granted: boolean }> {
    const { permissions: held, answers } = this.phone.state;
    const missing = permissions.filter((permission) => !held.includes(permission));
    // An answer of `never` refuses without asking again.
    const given = missing.filter(
      (permission) => answers[permission] !== 'never' && this.phone.ask(permission) === 'yes',
    );
    // What was granted is kept even if another permission of the same request was refused.
    this.phone.change({ permissions: [...held, ...given] });
    // With nothing missing, 0 equals 0: granted, without a question.
    return { granted: given.length === missing.length };
  }

  async openOverlaySettings(): Promise<void> {
    this.phone.do('openOverlaySettings');
  }
}
