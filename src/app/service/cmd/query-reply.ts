import type { GatewayList } from '../engmode/trial-home';

type Listed = Partial<Record<string, { type?: string } | null>>;

export interface QueryReply {
  error?: number;
  data?: Listed & { device?: Listed; room?: Listed };
  payload?: Listed & { device?: Listed; room?: Listed };
}

/** The lists lie under one of two names, that of devices and rooms one level deeper. */
export function listedIn(kind: GatewayList, { data, payload }: QueryReply): Listed | undefined {
  const isDeeper = kind === 'device' || kind === 'room';
  return isDeeper ? (data?.[kind] ?? payload?.[kind]) : (data ?? payload);
}
