import type { Answer, Command } from './messages.ts';
import type { Payload } from './records.ts';
import type { SimHome } from './sim-home.ts';
import { gatewayCommands } from './gateway-commands.ts';
import { lockCommands, productCommands, socketCommands } from './product-commands.ts';

/** One command on its way through the home. */
export interface Call {
  home: SimHome;
  /** The thing that carries the command out. */
  serial: string;
  action?: string;
  data: Payload;
  /** Answers "<command>/rsp", or another topic; `error` is 0 unless the payload says otherwise. */
  answer(payload?: Payload, topic?: string): void;
}

export type Commands = Record<string, (call: Call) => void>;

/** Scenes run in the cloud; a gateway without it runs them itself. */
const RUN_SCENE = '$aws/rules/RunAutoAction/';

/** Hands a command to the thing that it names; one that isn't there or is offline stays silent. */
export function execute(home: SimHome, command: Command, answer: (answer: Answer) => void): void {
  home.receive(command);
  if (command.topic.startsWith(RUN_SCENE)) {
    const { serial } = command;
    home.runScene(String(command.data.id));
    return home.reply(() => answer({ serial, topic: 'scene/execute/rsp', payload: { error: 0 } }));
  }
  const serial = command.serial.split(',').find((each) => home.device(each)?.alive !== 0);
  if (!serial) return;
  const { topic, action } = command;
  const { lost, faster: { [topic]: theirs, ...others } = {} } = home.faults;
  const run = (data: Payload, tell: typeof answer) =>
    commandsOf(home, serial, command)[topic]?.({
      home,
      serial,
      action,
      data,
      answer: (payload, answered = `${topic}/rsp`) =>
        home.reply(() => tell({ serial, topic: answered, payload: { error: 0, ...payload } })),
    });
  if (theirs) {
    home.faults = { ...home.faults, faster: others };
    run({ ...command.data, ...theirs }, () => undefined);
  }
  if (lost !== topic) return void run(command.data, answer);
  home.faults = { ...home.faults, lost: undefined };
  home.unheard(() => run(command.data, answer));
}

function commandsOf(home: SimHome, serial: string, { topic }: Command): Commands {
  if (home.unbound.has(serial)) return topic.startsWith('gateway/') ? gatewayCommands : {};
  if (!home.things[serial]) return home.setUps.get(serial)?.commands ?? {};
  const { gateway, lock, socket } = home.things[serial];
  if (lock) return lockCommands;
  if (socket) return productCommands;
  return gateway?.type === 'BlemeshGateway' ? socketCommands : gatewayCommands;
}
