import { typeToRoute } from '../service/device/panel-routes';
import type { QuickStartInfo } from '../service/home/launch-target';

const KINDS = ['panel', 'log', 'setting', 'touchpanel'];

/**
 * Reads "corvantsh://<kind>?<key>=<value>&…". A link of another form or kind has no `type`.
 * Links come from anywhere: a device type becomes its panel's route, and no other route is taken.
 */
export function parseLink(link: string): QuickStartInfo {
  const info: QuickStartInfo = { type: '', homeId: '', route: '', deviceId: '', irDeviceId: '' };
  const [, kind, query] = /:\/\/([^?]*)\?([^?]*)$/.exec(link) ?? [];
  if (!KINDS.includes(kind)) return info;

  for (const parameter of query.split('&')) {
    const [key, value = ''] = parameter.split('=');
    if (key === 'deviceId') {
      // Some ids hold equal signs.
      info.deviceId = parameter.slice('deviceId='.length);
    } else if (key === 'route') {
      info.route = typeToRoute(value) ?? '';
    } else if (key && key !== 'type' && key !== '__proto__') {
      info[key] = value;
    }
  }
  return { ...info, type: kind };
}
