import { anything, record, type Shaped, text } from '../../utils/shape';

export const temporaryPassword = record({
  id: text,
  alias_temp_pwd: text,
  /** "YYYY-MM-DD HH:mm:ss" in UTC. */
  end_time: text,
  /** Set once the lock has taken the password. */
  temporaryKeyStatus: anything,
});
export type TempKeyRecord = Shaped<typeof temporaryPassword>;
