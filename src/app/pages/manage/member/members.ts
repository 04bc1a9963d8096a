import type { MemberRecord } from '../../../service/model/home';
import { maskPhone } from '../../../utils/phone-number';

export type ShownMember = MemberRecord & { initial: string };

/** A member as the others see him: by the name of his account, and without his whole number. */
export function shownMember(member: MemberRecord): ShownMember {
  const memberName = member.username || member.memberName;
  const [initial = ''] = memberName;
  return { ...member, memberName, initial, telephone: maskPhone(member.telephone) };
}
