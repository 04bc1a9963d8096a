import { deleteFile, fileNames } from '../../platform/files';

/** Whoever has them can steer a home from its own network, without any login. */
export async function forgetCertificates(): Promise<void> {
  const certificates = (await fileNames()).filter((name) => /\.(p12|crt)$/.test(name));
  await Promise.all(certificates.map(deleteFile));
}
