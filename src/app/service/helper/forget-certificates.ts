import { deleteFile, keyNames } from '../../platform/files';

/**
 * Whoever has them can steer a home from its own network, without any login.
 * @param kept the serial numbers of the gateways whose certificates stay
 */
export async function forgetCertificates(kept: readonly string[] = []): Promise<void> {
  const certificates = (await keyNames()).filter(
    (name) => !kept.includes(name.replace(/\.\w+$/, '')),
  );
  await Promise.all(certificates.map(deleteFile));
}
