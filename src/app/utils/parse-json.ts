/** The object or list that a JSON text holds; false for everything else. */
export function parseJson(text: unknown): object | false {
  if (typeof text !== 'string') return false;
  try {
    const value: unknown = JSON.parse(text);
    return typeof value === 'object' && value !== null && value;
  } catch {
    return false;
  }
}
