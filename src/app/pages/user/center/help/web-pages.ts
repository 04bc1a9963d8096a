import { environment } from '../../../../../environments/environment';
import { hostAddress } from '../../../../utils/host-address';

const HELP_SITE = `${hostAddress(environment.helpBase, 'http')}/`;
const NOTICES = `${hostAddress(environment.staticBase, 'http')}/${environment.noticesFolder}/`;

export const helpPage = (path: string): string => new URL(path, HELP_SITE).href;
export const noticePage = (file: string): string => new URL(file, NOTICES).href;

/** The address, if it lies on the help site or among the notices. Any link may name the page that shows it. */
export function ownPage(url: string): string | undefined {
  try {
    const { href, pathname } = new URL(url);
    // A server may take a coded slash for a real one, and leave the folder by it.
    if (/%2f|%5c/i.test(pathname)) return undefined;
    return [HELP_SITE, NOTICES].some((site) => href.startsWith(site)) ? href : undefined;
  } catch {
    return undefined;
  }
}
