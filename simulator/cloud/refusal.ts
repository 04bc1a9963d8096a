/** What the cloud says with each code; where the app has a text of its own, that one is shown. */
const MESSAGES: Record<number, string> = {
  400: 'Invalid request',
  500: 'Server internal error',
  501: 'User password error',
  502: 'Login too frequently',
  540: 'This username has been registered',
  541: 'This phone number has been registered',
  542: 'Password must contain 1 letter and 1 number',
  544: "This telephone number hasn't been registered",
  547: 'Illegal operation',
  554: 'The account still owns homes',
  590: 'The gateway is offline',
  591: 'Invalid request body',
  598: 'Send verification code failure',
  599: 'Invalid phone number',
  601: 'Send verification code too frequently',
  602: 'Send verification code too often',
  604: 'Verification code invalidation',
  605: 'Send verification code too frequently',
  652: 'User is not found',
  654: 'This home is not exist',
  656: 'Login timeout',
  801: 'Invalid gateway verification code',
  1010: 'Invalid QR Code',
  1110: 'Verify message too frequently',
};

/** Thrown by an operation that the cloud declines: the caller gets this code, with HTTP status 200. */
export class Refusal extends Error {
  constructor(
    readonly code: number,
    readonly body: unknown = null,
  ) {
    super(MESSAGES[code] ?? 'Operation failed');
  }
}
