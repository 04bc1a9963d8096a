/** A page's parameters: they travel in its address, and reach it as texts in its inputs. */
export type PageParams = Record<string, unknown>;
export type PageTexts = Readonly<Record<string, string>>;

export const HOME = '/myHome';
/** Where the pages that a panel leads to stand beside the home page. */
export const SUB_HOME = `${HOME}/subHome`;

/** Codes and keys are handed over beside the address, which the history keeps and logs repeat. */
const SECRET = /(password|passwd|pwd|psk|secret|token|(install|qr|verify|sms)_?code|^code|key)$/i;
/** A flag like `isRepairKey` only ends like a secret. */
const isSecret = (name: string) => SECRET.test(name) && !/^is[A-Z]/.test(name);

export const absolute = (url: string) => (url.startsWith('/') ? url : `/${url}`);

/** An address without its parameters. */
export const pathOf = (address: string) => address.replace(/;[^/]*/g, '');

/** What a page is called wherever it opens: "lock" for "/device/lock;deviceId=…" and "/myHome/lock". */
export const pageOf = (address: string) =>
  absolute(pathOf(address)).replace(/^\/(device|manage|myHome(\/subHome)?)\//, '');

/** What is missing is left out. `from` names a page only, or each address would hold all before it. */
export function asTexts(params: PageParams): PageTexts {
  const texts: Record<string, string> = {};
  for (const [name, value] of Object.entries(params)) {
    if (value === undefined || value === null || value === '') continue;
    const text = typeof value === 'object' ? JSON.stringify(value) : String(value);
    texts[name] = name === 'from' ? pathOf(text) : text;
  }
  return texts;
}

export const withoutSecrets = (texts: PageTexts): PageTexts =>
  Object.fromEntries(Object.entries(texts).filter(([name]) => !isSecret(name)));
