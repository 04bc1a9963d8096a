/*
 * Gives the browser's WebSocket and the platform's TLS socket one shape, so that a transport can
 * use either alike. Events flow out through the handlers, while sending and closing go in through
 * promises that reject on failure.
 */
import { tlsSockets, type TlsSocketEvent, type TlsSocketOptions } from '../../platform/tls-socket';

/** What a transport needs of a socket to a gateway, whichever kind it is. */
export interface LocalSocket {
  send(text: string): Promise<void>;
  /** Fails when the socket can't be closed; else `onClose` follows. */
  close(): Promise<void>;
}

export interface SocketHandlers {
  onOpen(): void;
  onMessage(text: string): void;
  onError(): void;
  onClose(code?: number): void;
}

export function openSocket(url: string, handlers: SocketHandlers): LocalSocket {
  const socket = new WebSocket(url);
  socket.addEventListener('open', () => handlers.onOpen());
  socket.addEventListener('message', ({ data }) => handlers.onMessage(String(data)));
  socket.addEventListener('error', () => handlers.onError());
  socket.addEventListener('close', ({ code }) => handlers.onClose(code));
  return {
    // `async` turns an exception, such as sending while still connecting, into a rejection, which
    // the transport's `catch` can log.
    send: async (text) => socket.send(text),
    close: async () => socket.close(),
  };
}

export function openTlsSocket(options: TlsSocketOptions, handlers: SocketHandlers): LocalSocket {
  const receive = (event: TlsSocketEvent) => {
    if (event.type === 'open') handlers.onOpen();
    if (event.type === 'message') handlers.onMessage(event.text);
    if (event.type === 'error') handlers.onError();
    if (event.type === 'close') handlers.onClose(event.code);
  };
  const opened = tlsSockets.open(options, receive);
  // A socket that failed to open gets its close reported here; otherwise the transport would stay
  // at connecting.
  opened.catch(() => {
    handlers.onError();
    handlers.onClose();
  });
  return {
    // Waits for the id, and rejects if opening failed.
    send: async (text) => tlsSockets.send({ id: await opened, text }),
    close: async () => tlsSockets.close({ id: await opened }),
  };
}
