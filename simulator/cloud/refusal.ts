/** What the cloud says with each code. The app shows a text of its own where it has one. */
const MESSAGES: Record<number, string> = {
  400: 'Invalid request',
  501: 'User password error',
  502: 'Login too frequently',
  540: 'This username has been registered',
  541: 'This phone number has been registered',
  542: 'Password must contain 1 letter and 1 number',
  544: "This telephone number hasn't been registered",
  547: 'Illegal operation',
  549: 'Network request failure',
  554: 'The user still owns homes',
  590: 'The gateway is offline or the network is poor',
  591: 'Invalid request body',
  598: 'Send verification code failure',
  599: 'Invalid phone number',
  601: 'Send verification code too frequently',
  602: 'Send verification code too often',
  604: 'Verification code invalidation',
  605: 'Send verification code too frequently',
  652: 'User is not found',
  654: 'This home is not exist',
  655: 'Login timeout',
  656: 'Login timeout',
  801: 'Invalid gateway verification code',
  802: 'Gateway is exist',
  1010: 'Invalid QR Code',
  1110: 'Verify message too frequently',
  1204: 'Too many alarms this month',
  1301: 'Duplicate room name',
  1303: 'The home is not exist',
  1305: 'Already exist the same device name',
  1308: 'Exceed max room number',
  1311: 'Lock user name already exists',
  1314: 'The automation has been carried out',
  1406: 'The gateway already has devices',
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

/** Thrown where the cloud answers with a bare HTTP status: 401 for an expired token. */
export class HttpError extends Error {
  constructor(
    readonly status: number,
    message: string,
  ) {
    super(message);
  }
}
