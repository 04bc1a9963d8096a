/** What the cloud's certificate-service answers for a gateway. */
export interface GatewayCertificate {
  /** Certificate of the authority, PEM text. */
  CA: string;
  /** The gateway's client certificate with its key, PKCS#12 in Base64. */
  p12: string;
}

export async function gatewayCertificate(serial: string): Promise<GatewayCertificate> {
  throw new Error(`no certificate for ${serial} yet`);
}
