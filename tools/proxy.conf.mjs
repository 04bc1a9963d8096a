/** What the development server makes itself: pages, scripts, styles and pictures. */
const OWN = /^\/($|@|assets\/|[\w-]+\.(js|css|map|html)\b)/;

/** Pages that don't belong to the app: manuals, notices, the simulated television. */
const OUTSIDE = /^\/(help|notices|downloads|simulator)\/|^\/television\.html/;

/** All else is the outside world, which the simulator plays. */
export default {
  '/': {
    target: process.env['SIMULATOR'],
    ws: true,
    /** @param {import('node:http').IncomingMessage} request */
    bypass({ url = '/', headers }) {
      if (OUTSIDE.test(url)) return undefined;
      return OWN.test(url) || headers.accept?.includes('text/html') ? url : undefined;
    },
  },
};
