import { writeFileSync } from 'node:fs';
import { createServer } from 'node:https';
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';
import { WebSocketServer } from 'ws';
import { gatewayCertificate, serverIdentity } from './certificates.ts';

// The TLS port of a gateway alone, for the tests of native/: it says back what it hears, and hangs up on "cut".
// Started with a folder, it puts there what a phone needs, as the cloud gives it out, and prints its port.
const SERIAL = 'GW00000000123456';
const [, , folder] = process.argv;

const { CA, p12 } = gatewayCertificate(SERIAL);
writeFileSync(join(folder, 'phone.p12'), Buffer.from(p12, 'base64'));
writeFileSync(join(folder, 'authority.crt'), CA);
const another = gatewayCertificate('GW00000000654321');
writeFileSync(join(folder, 'another.p12'), Buffer.from(another.p12, 'base64'));
// Another copy of the module has an authority of its own.
const other = (await import(`${'./certificates.ts'}?other`)) as typeof import('./certificates.ts');
writeFileSync(join(folder, 'foreign.crt'), other.gatewayCertificate(SERIAL).CA);

const server = createServer({
  ...serverIdentity(SERIAL),
  requestCert: true,
  rejectUnauthorized: true,
});
new WebSocketServer({ server }).on('connection', (socket) =>
  socket.on('message', (data) =>
    String(data) === 'cut' ? socket.terminate() : socket.send(String(data)),
  ),
);
server.listen(0, '127.0.0.1', () => console.log((server.address() as AddressInfo).port));
// Ends with whoever has started it.
process.stdin.on('end', () => process.exit()).resume();
