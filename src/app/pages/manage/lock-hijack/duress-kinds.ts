/** The kinds of keys that can raise the silent alarm, by the word that addresses use, with their texts. */
export const DURESS_KINDS = {
  fingerprint: {
    kind: 'finger_print',
    ofUser: 'fingers',
    title: 'device.lock_panel.coerce_fingerprint',
    suffix: 'device.lock_panel.coerce_fingerprint_suffix',
    adding: 'device.lock_panel.add_coerce_fingerprint',
    tooMany: 'hijack_fingerprint_length',
  },
  password: {
    kind: 'password',
    ofUser: 'passwords',
    title: 'device.lock_panel.coerce_password',
    suffix: 'device.lock_panel.coerce_password_suffix',
    adding: 'device.lock_panel.add_coerce_password',
    tooMany: 'hijack_password_length',
  },
} as const;

export type DuressKind = keyof typeof DURESS_KINDS;
