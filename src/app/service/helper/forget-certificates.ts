import { deleteFile, keyNames } from '../../platform/files';

/**
 * Whoever has them can steer a home from its own network, without any login.
 * @param gateways the serial numbers; all when missing
 */
export async function forgetCertificates(gateways?: readonly string[]): Promise<void> {
  const certificates = (await keyNames()).filter((name) => {
    const [, serialNo] = /^(.+)\.(?:p12|crt)$/.exec(name) ?? [];
    return serialNo && (!gateways || gateways.includes(serialNo));
  });
  await Promise.all(certificates.map(deleteFile));
}
