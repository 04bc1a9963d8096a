import forge from 'node-forge';
import { generateKeyPairSync } from 'node:crypto';

/** What the cloud's certificate-service answers for a gateway. */
export interface GatewayCertificate {
  /** Certificate of the authority, PEM text. */
  CA: string;
  /** The gateway's client certificate with its key, PKCS#12 in Base64. */
  p12: string;
}

interface Identity {
  cert: forge.pki.Certificate;
  key: forge.pki.rsa.PrivateKey;
}

const AUTHORITY = 'Corvant Test Authority';

let authority: Identity | undefined;
/** One key for all gateways: to make a key for each would take a home's gateways seconds to open. */
let gatewayKeys: forge.pki.rsa.KeyPair | undefined;

/** What an app needs for the TLS link to a gateway; the file's password is in its serial number. */
export function gatewayCertificate(serial: string): GatewayCertificate {
  const { cert, key } = issue(serial);
  const file = forge.pkcs12.toPkcs12Asn1(key, [cert, ca().cert], serial.slice(-6), {
    algorithm: '3des',
  });
  return {
    CA: forge.pki.certificateToPem(ca().cert),
    p12: forge.util.encode64(forge.asn1.toDer(file).getBytes()),
  };
}

/** With what the gateway itself opens its TLS port. */
export function serverIdentity(serial: string): { ca: string; cert: string; key: string } {
  const { cert, key } = issue(serial);
  return {
    ca: forge.pki.certificateToPem(ca().cert),
    cert: forge.pki.certificateToPem(cert),
    key: forge.pki.privateKeyToPem(key),
  };
}

function ca(): Identity {
  return (authority ??= issue(AUTHORITY));
}

/** A certificate of the authority; the very first is the authority's own. */
function issue(name: string): Identity {
  const isAuthority = name === AUTHORITY;
  const keys = isAuthority ? newKeys() : (gatewayKeys ??= newKeys());
  const subject = [{ name: 'commonName', value: name }];
  const cert = forge.pki.createCertificate();
  cert.publicKey = keys.publicKey;
  cert.serialNumber = `01${forge.util.bytesToHex(forge.random.getBytesSync(8))}`;
  cert.validity.notBefore = new Date(Date.now() - 24 * 60 * 60 * 1000);
  cert.validity.notAfter = new Date(Date.now() + 365 * 24 * 60 * 60 * 1000);
  cert.setSubject(subject);
  cert.setIssuer(isAuthority ? subject : ca().cert.subject.attributes);
  cert.setExtensions([{ name: 'basicConstraints', cA: isAuthority }]);
  cert.sign(isAuthority ? keys.privateKey : ca().key, forge.md.sha256.create());
  return { cert, key: keys.privateKey };
}

/** Node makes a key in a fraction of the time that the certificate library needs. */
function newKeys(): forge.pki.rsa.KeyPair {
  const { publicKey, privateKey } = generateKeyPairSync('rsa', {
    modulusLength: 2048,
    publicKeyEncoding: { type: 'spki', format: 'pem' },
    privateKeyEncoding: { type: 'pkcs8', format: 'pem' },
  });
  return {
    publicKey: forge.pki.publicKeyFromPem(publicKey),
    privateKey: forge.pki.privateKeyFromPem(privateKey),
  };
}
