interface TraceEvent {
  name: string;
  pid: number;
  tid: number;
  /** In microseconds of the processor, so that a busy machine measures the same. */
  tdur?: number;
  args: { name?: string };
}

/** How long each task of the busiest page took, in ms. */
export function pageWork(trace: string): number[] {
  const { traceEvents } = JSON.parse(trace) as { traceEvents: TraceEvent[] };
  const pages = traceEvents
    .filter(({ name, args }) => name === 'thread_name' && args.name === 'CrRendererMain')
    .map(({ pid, tid }) =>
      traceEvents
        .filter((event) => event.pid === pid && event.tid === tid && event.tdur)
        .map(({ tdur }) => tdur! / 1000),
    );
  return pages.sort((a, b) => b.length - a.length)[0] ?? [];
}
