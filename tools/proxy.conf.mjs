/** What the development server makes itself: pages, scripts, styles and pictures. */
const OWN = /^\/($|@|assets\/|[\w-]+\.(js|css|map|html)\b)/;

/** All else is the outside world, which the simulator plays. */
export default {
  '/': {
    target: process.env['SIMULATOR'],
    ws: true,
    /** @param {import('node:http').IncomingMessage} request */
    bypass({ url = '/', headers }) {
      return OWN.test(url) || headers.accept?.includes('text/html') ? url : undefined;
    },
  },
};
