// Somebody who wants a server for himself: four lines to the tables that never sign in and send without pause, and a thousand
// calls a second, all from one address.
import { WebSocket } from 'ws';
import { TABLE_SOCKET } from '../protocol/table-race.ts';

const server = process.env['SERVER']!;
const headers = { 'x-forwarded-for': '203.0.113.66' };
const MESSAGE = '{"t":"cmd","de":0,"i":[1,1,1,1],"s":[0,0,0,0]}';
/** Bytes that may wait: the server may read no more. */
const WAITING = 1_000_000;

const answers: Record<string, number> = {};
const count = (answer: string | number): void => void (answers[answer] = (answers[answer] ?? 0) + 1);

function shout(): void {
  const line = new WebSocket(server.replace(/^http/, 'ws') + TABLE_SOCKET, { headers });
  const say = (): void => {
    if (line.readyState !== WebSocket.OPEN) return;
    for (let i = 0; i < 100 && line.bufferedAmount < WAITING; i++) line.send(MESSAGE);
    setImmediate(say);
  };
  line.on('open', say).on('error', () => undefined);
  line.on('close', () => {
    count('lines');
    setTimeout(shout);
  });
}
for (let i = 0; i < 4; i++) shout();

setInterval(() => {
  for (let i = 0; i < 10; i++) fetch(`${server}/api/mesa/modos`, { headers }).then(({ status }) => count(status), () => count('none'));
}, 10);

process.on('SIGTERM', () => {
  console.log(JSON.stringify(answers));
  process.exit();
});
