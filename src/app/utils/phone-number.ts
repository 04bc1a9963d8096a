const LENGTH = 11;

/** A Chinese mobile number. */
export const isPhoneNumber = (digits: string): boolean => /^1[3-9]\d{9}$/.test(digits);

/** The digits of a typed, pasted or filled-in number, at most eleven, without the country's code. */
export function phoneDigits(text: string): string {
  const digits = text.replace(/\D/g, '');
  return (digits.length > LENGTH ? digits.replace(/^86/, '') : digits).slice(0, LENGTH);
}

/** "138 0013 8000", as people read it out. */
export const groupDigits = (digits: string): string =>
  [digits.slice(0, 3), digits.slice(3, 7), digits.slice(7)].filter(Boolean).join(' ');

/** Keeps a field to digits, in groups, and its cursor after the digit that it was after. Gives the digits. */
export function tidyPhoneField(field: HTMLInputElement): string {
  const before = phoneDigits(field.value.slice(0, field.selectionStart ?? undefined));
  const digits = phoneDigits(field.value);
  field.value = groupDigits(digits);
  const cursor = groupDigits(before).length;
  field.setSelectionRange(cursor, cursor);
  return digits;
}

/** "138****8000", as others may see it. */
export const maskPhone = (phone: string): string =>
  phone && `${phone.slice(0, 3)}****${phone.slice(7)}`;
