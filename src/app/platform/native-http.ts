import { CapacitorHttp } from '@capacitor/core';

export interface NativeReply {
  /** The body, as text. */
  data: string;
  status: number;
}

/**
 * Sends a form past the browser, which would ask the outside host for its consent.
 * A refusal fails with its `status`, and with its body as `error`.
 */
export async function postForm(
  url: string,
  fields: Record<string, string>,
  headers: Record<string, string>,
): Promise<NativeReply> {
  const reply = await CapacitorHttp.post({
    url,
    data: fields,
    headers: { ...headers, 'Content-Type': 'application/x-www-form-urlencoded' },
    responseType: 'text',
  });
  // A phone parses what calls itself JSON.
  const data = typeof reply.data === 'string' ? reply.data : JSON.stringify(reply.data);
  if (reply.status >= 200 && reply.status < 300) return { data, status: reply.status };
  throw { error: data, status: reply.status };
}
