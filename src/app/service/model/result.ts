/** The envelope of every reply of the cloud. */
export interface Result<T = unknown> {
  /** 200 is success; other codes have texts "errors.<code>". */
  code: number;
  /** "offline" for a reply that was kept from an earlier call. */
  message?: string;
  body: T;
}
