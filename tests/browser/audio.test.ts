// The audio engine on a live page: streams, pauses, voices, and what a race leaves behind.
import { createServer, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { Page } from 'playwright-core';
import { expect, onTestFinished, test } from 'vitest';
import type { AudioEngine } from '../../audio/audio.ts';
import { loadSource, openPage } from './page.ts';

/**
 * The tests drive the engine inside a real page: Node code serves or intercepts the sound files,
 * and `page.evaluate` runs the calls on `unit.audio`. `openAudio` swaps the page's `Audio`
 * constructor before it loads the engine, so that tests can look into `players` and `player`.
 * Sound itself is judged by measuring: an analyser on a bus, the `currentTime` of an element, or a
 * count of started or living nodes. What takes real time is polled, while answers that must hold
 * at once are read in the same call.
 */
declare const unit: { audio: AudioEngine };
/** The elements that the recorded music streams through, and the last of them. */
declare const players: HTMLAudioElement[];
/**
 * Set anew at each construction, so it is the element made last and not necessarily the one that
 * sounds.
 */
declare const player: HTMLAudioElement;

/**
 * Samples per second. With one channel of 16 bits, a second takes 192,000 bytes, which makes a
 * short song big enough to stream.
 */
const RATE = 96_000;
/** Two seconds of the song: Chromium plays nothing before it has some 300 kB. */
const STALL = 4 * RATE;

/** Polling in milliseconds: a busy machine may take its time. */
const PATIENT = { interval: 200 };

/** A plain tone as a WAV file. */
function tone(seconds: number): Buffer {
  // The peak of 9000 out of 32,767 is about 0.27 of full scale, far from clipping and well above
  // the levels the tests ask for. A period is 2π · 32, some 201 samples, so the tone lies near 480
  // Hz.
  const samples = Int16Array.from({ length: seconds * RATE }, (_, i) => 9000 * Math.sin(i / 32));
  const head = Buffer.alloc(44);
  head.write('RIFF');
  // RIFF counts the bytes after this field: the whole file less 8, which is the rest of the
  // 44-byte header, 36, plus the samples.
  head.writeUInt32LE(36 + samples.byteLength, 4);
  head.write('WAVEfmt ', 8);
  // The 32-bit fields: length of the format block, samples per second, bytes per second and bytes
  // of sound. Each must agree with how `samples` is built.
  for (const [at, value] of [[16, 16], [24, RATE], [28, 2 * RATE], [40, samples.byteLength]] as const) {
    head.writeUInt32LE(value, at);
  }
  // The 16-bit fields: plain PCM, one channel, 2 bytes per frame, 16 bits per sample.
  for (const [at, value] of [[20, 1], [22, 1], [32, 2], [34, 16]] as const) head.writeUInt16LE(value, at);
  head.write('data', 36);
  return Buffer.concat([head, Buffer.from(samples.buffer)]);
}

/** Serves a song of 20 seconds, after two seconds if asked for it `late`; the first answer stops in the middle for good when `stalls`. */
async function songServer(stalls = false): Promise<string> {
  const song = tone(20);
  const open = new Set<ServerResponse>();
  const server = createServer(async (request, response) => {
    // The mark is the end of the query, as in `song.wav?second-late`, so a test chooses the delay
    // by the address alone.
    if (request.url?.endsWith('late')) await new Promise((resolve) => setTimeout(resolve, 2000));
    // `bytes=4000-` gives 4000, and a request without a range gives 0. The end of a range is not
    // looked at: the answer runs to the end of the song.
    const from = Number(/bytes=(\d+)/.exec(request.headers.range ?? '')?.[1] ?? 0);
    response.writeHead(206, {
      'access-control-allow-origin': '*',
      'content-type': 'audio/wav',
      'content-range': `bytes ${from}-${song.length - 1}/${song.length}`,
      'content-length': song.length - from,
    });
    // `open` still lacks the current response here, so its size is 0 for the first one only. That
    // one is written but not ended: its content-length promises more, so the browser goes on
    // waiting. A later request gets everything from its own offset.
    if (stalls && open.size === 0) response.write(song.subarray(0, STALL));
    else response.end(song.subarray(from));
    open.add(response);
  });
  // Port 0 lets the system pick a free one, which the address below then reads back.
  await new Promise<void>((resolve) => server.listen(0, 'localhost', resolve));
  onTestFinished(() => {
    // The stalled answer never ends by itself, so its connection has to be cut for the server to
    // close.
    server.closeAllConnections();
    server.close();
  });
  return `http://localhost:${(server.address() as AddressInfo).port}/song.wav`;
}

async function openAudio(): Promise<Page> {
  const page = await openPage('/silence');
  // This must come before `loadSource`: from its first line on, the engine finds the replaced
  // constructor.
  await page.evaluate(() => {
    const Native = Audio;
    const players: HTMLAudioElement[] = [];
    // A plain function, as an arrow function cannot be called with `new`. The object it returns
    // takes the place of the one `new` made. `push` gives the new length, so less 1 it is the
    // index of the element just added.
    Object.assign(globalThis, { players, Audio: function () { return Object.assign(globalThis, { player: players[players.push(new Native()) - 1] }).player; } });
  });
  await loadSource(page, 'audio/audio.ts');
  return page;
}

const position = (page: Page) => page.evaluate(() => player.currentTime);

test('the synthesised song takes over from a missing file', async () => {
  const page = await openAudio();
  await page.evaluate(() => {
    // The address has no file, so the callback for failure has to run, and it starts the
    // synthesised track.
    unit.audio.playRecorded('assets/tracks/missing.ogg', 1.1, () => unit.audio.playTrack('london'));
  });
  const level = () =>
    page.evaluate(async () => {
      const { ctx, musicBus } = unit.audio;
      const meter = ctx!.createAnalyser();
      musicBus!.connect(meter);
      // The analyser hears only what passes after it is connected, so it needs a moment to fill.
      await new Promise((resolve) => setTimeout(resolve, 300));
      const samples = new Float32Array(meter.fftSize);
      meter.getFloatTimeDomainData(samples);
      return Math.max(...samples);
    });
  await expect.poll(level, PATIENT).toBeGreaterThan(0.05);
  expect(await page.evaluate(() => unit.audio.track?.name)).toBe('FLAT OUT');
});

test('a stream that stands still for six seconds is taken up where it was', async () => {
  const url = await songServer(true);
  const page = await openAudio();
  // Installed before the song is asked for, so that timers set by the engine from here on obey
  // `runFor`. The media element keeps to real time.
  await page.clock.install();
  await page.evaluate((url) => unit.audio.playRecorded(url), url);
  let stalled = 0;
  await expect.poll(async () => {
    const before = stalled;
    stalled = await position(page);
    // Two equal readings in a row, past the first second, mean that the buffered part is used up:
    // 1.2, 1.9, 1.9 ends the wait with `stalled` at 1.9. Without the lower bound, a song not yet
    // begun would pass with 0 and 0.
    return stalled > 1 && stalled === before;
  }, PATIENT).toBe(true);

  await page.clock.runFor(6000);
  // A song begun again from the start would read near 0 here. The check after it wants a whole
  // second beyond the stall, which can only come from a new request.
  expect(await position(page)).toBeGreaterThan(stalled - 0.1);
  await expect.poll(() => position(page), PATIENT).toBeGreaterThan(stalled + 1);
});

test('sound stays off until the last reason for silence is gone', async () => {
  const url = await songServer();
  const page = await openAudio();
  await page.evaluate((url) => unit.audio.playRecorded(url), url);
  // Until the song plays, the element is paused anyway, and the first rows below would prove
  // nothing.
  await expect.poll(() => position(page), PATIENT).toBeGreaterThan(0.1);
  // The two reasons overlap. In the third row one is withdrawn while the other still holds, so
  // nothing may sound; only the fourth leaves none.
  for (const [reason, on, state, paused] of [
    ['pausa', true, 'suspended', true],
    ['oculto', true, 'suspended', true],
    ['oculto', false, 'suspended', true],
    ['pausa', false, 'running', false],
  ] as const) {
    await page.evaluate(([reason, on]) => unit.audio.suspende(reason, on), [reason, on] as const);
    // Rows two and three expect the state that is already there, so a poll would succeed at once.
    // The wait gives a wrong change time to show.
    await page.waitForTimeout(100);
    const heard = () => page.evaluate(() => [unit.audio.ctx!.state, player.paused]);
    await expect.poll(heard, PATIENT).toEqual([state, paused]);
  }
});

test('a play request cut short by our own pause or by the next song is no failure', async () => {
  const url = await songServer();
  const page = await openAudio();
  const failures = await page.evaluate(async (url) => {
    const { audio } = unit;
    let failures = 0;
    const failed = (): void => void failures++;
    // The three calls follow each other without a pause, so the first request is overtaken by the
    // second song and the second by the pause. A browser rejects `play()` in such cases, and
    // `failed` must not hear of it.
    audio.playRecorded(`${url}?first`, 1, failed);
    audio.playRecorded(`${url}?second`, 1, failed);
    audio.pauseRecorded(true);
    await new Promise((resolve) => setTimeout(resolve, 500));
    // One value carries both checks: a song that sounds in spite of the pause gives a text, which
    // is not 0 either.
    return player.paused ? failures : 'plays in the pause';
  }, url);
  expect(failures).toBe(0);
  await page.evaluate(() => unit.audio.pauseRecorded(false));
  await expect.poll(() => position(page), PATIENT).toBeGreaterThan(0.1);
  expect(await page.evaluate(() => player.src)).toBe(`${url}?second`);
});

test('a song plays on until the next one sounds, and fades when it is stopped', async () => {
  const url = await songServer();
  const page = await openAudio();
  // An element that has been told to play but has no data yet is not paused either, so
  // `currentTime` must have moved too.
  const playing = () => page.evaluate(() => players.filter((one) => !one.paused && one.currentTime > 0).map(({ src }) => src.split('?')[1]));
  // Each row names the song asked for and what must be heard right after asking. The two seconds
  // before a late answer are the gap that the old song has to fill.
  for (const [song, before] of [['first', []], ['second-late', ['first']], ['third-late', ['second-late']]] as const) {
    await page.evaluate((url) => unit.audio.playRecorded(url), `${url}?${song}`);
    expect(await playing()).toEqual(before);
    await expect.poll(playing, PATIENT).toEqual([song]);
  }
  // Three songs, two elements: the third went back to one that was free again.
  expect(await page.evaluate(() => players.length)).toBe(2);
  // Stopping and counting share one call, so no time passes between them. One element still
  // unpaused means that the song was not cut off at once.
  const sounding = await page.evaluate(() => {
    unit.audio.stopRecorded();
    return players.filter(({ paused }) => !paused).length;
  });
  expect(sounding).toBe(1);
  await expect.poll(() => page.evaluate(() => players.map(({ src }) => src)), PATIENT).toEqual(['', '']);
});

test('where a press lets one element play and no other, that one takes the next song', async () => {
  const url = await songServer();
  const page = await openAudio();
  await page.evaluate((url) => unit.audio.playRecorded(url), url);
  await expect.poll(() => position(page), PATIENT).toBeGreaterThan(0.1);
  await page.evaluate((url) => {
    const { play } = HTMLMediaElement.prototype;
    // Stands in for a browser that ties the right to play to a single element. The first keeps the
    // native method, and others are refused with the error a browser gives when no press has
    // allowed the sound.
    HTMLMediaElement.prototype.play = function () {
      return this === players[0] ? play.call(this) : Promise.reject(new DOMException('no press', 'NotAllowedError'));
    };
    unit.audio.playRecorded(`${url}?next`, 1, () => unit.audio.playTrack('london'));
  }, url);
  // The first element has moved on to the next song; the second has never played, so its
  // `currentTime` of 0 makes the entry false.
  await expect.poll(() => page.evaluate(() => players.map(({ src, currentTime }) => currentTime > 0 && src)), PATIENT).toEqual([`${url}?next`, false]);
  // The callback would have started a synthesised track, so null shows that the refusal did not
  // count as a failure of the song.
  expect(await page.evaluate(() => unit.audio.track)).toBe(null);
});

test('a line asked for while it loads is spoken once, and only the player cuts in', async () => {
  const page = await openAudio();
  let deliver = (): void => {};
  // The executor runs at once, so `deliver` is the real resolver before any request can come.
  // Until it is called, all voice files stay under way.
  const delivered = new Promise<void>((resolve) => (deliver = resolve));
  await page.route('**/assets/voz/**', async (route) => {
    await delivered;
    if (route.request().url().includes('_9.mp3')) await route.fulfill({ status: 404 });
    else await route.fulfill({ body: tone(5), contentType: 'audio/wav' });
  });
  await page.evaluate(() => {
    const start = AudioBufferSourceNode.prototype.start;
    Object.assign(globalThis, { spoken: 0 });
    // Counts sounds that really start, since `falaGravada` already answers true for a line that is
    // still loading.
    AudioBufferSourceNode.prototype.start = function (...when) {
      (globalThis as unknown as { spoken: number }).spoken++;
      return start.apply(this, when);
    };
  });
  const spoken = () => page.evaluate<number>('spoken');
  const say = (index: number, hero: boolean) =>
    page.evaluate(([index, hero]) => unit.audio.falaGravada('mev', 'abateu', index, hero), [index, hero] as const);

  await page.evaluate(() => unit.audio.preloadVoz('mev', 'abateu', 1));
  // All three are accepted while nothing has arrived. Afterwards there is one start: the repeated
  // line counts once and the missing one not at all.
  expect([await say(0, false), await say(0, false), await say(9, true)]).toEqual([true, true, true]);
  deliver();
  await expect.poll(spoken, PATIENT).toBe(1);
  // While a rival speaks, another rival is refused and the player cuts in. While the player
  // speaks, both are refused. That adds one start to the one before, hence 2.
  expect([await say(0, false), await say(0, true), await say(0, false), await say(0, true)]).toEqual([false, true, false, false]);
  expect(await spoken()).toBe(2);
  await expect.poll(() => say(9, true), PATIENT).toBe(false);
});

test('drivers are silent after a race and while sound is off, and their slider says how loud they are', async () => {
  const page = await openAudio();
  // Each entry releases one request, so the test decides when a line arrives.
  const asked: (() => void)[] = [];
  await page.route('**/assets/voz/**', async (route) => {
    await new Promise<void>((deliver) => asked.push(deliver));
    await route.fulfill({ body: tone(20), contentType: 'audio/wav' });
  });
  const voices = () =>
    page.evaluate(async () => {
      const { ctx, voiceBus } = unit.audio;
      const meter = ctx!.createAnalyser();
      voiceBus!.connect(meter);
      await new Promise((resolve) => setTimeout(resolve, 300));
      const samples = new Float32Array(meter.fftSize);
      meter.getFloatTimeDomainData(samples);
      // Rounded to hundredths of full scale, so that two measurements of the same steady tone
      // compare as equal.
      return Math.round(100 * Math.max(...samples));
    });
  const say = () => page.evaluate(() => unit.audio.falaGravada('mev', 'abateu', 0, true));

  // A line that arrives when the race is over.
  await say();
  await page.evaluate(() => unit.audio.hush());
  // The request must have reached the route before `asked[0]` exists.
  await expect.poll(() => asked.length, PATIENT).toBe(1);
  asked[0]!();
  await page.waitForTimeout(300);
  expect(await voices()).toBe(0);

  // No second request is released, so this line can only be heard if the engine kept the file that
  // arrived after `hush`.
  await say();
  await expect.poll(voices, PATIENT).toBeGreaterThan(10);
  const loud = await voices();
  // Setting the volume to its own value must change nothing; otherwise the slider would show
  // something else than what is heard.
  await page.evaluate(() => unit.audio.setVoiceVol(unit.audio.voiceVol));
  expect(await voices()).toBe(loud);
  await page.evaluate(() => unit.audio.setSfx(false));
  expect(await voices()).toBe(0);
  // The line lasts 20 seconds and is still running, so its old loudness returns without another
  // call to speak.
  await page.evaluate(() => unit.audio.setSfx(true));
  expect(await voices()).toBe(loud);
  await page.evaluate(() => unit.audio.hush());
  expect(await voices()).toBe(0);
});

test('ten races leave no node behind, and effects that are off build none', async () => {
  const page = await openAudio();
  const devtools = await page.context().newCDPSession(page);
  const nodes = new Set<string>();
  // Only ever rises, unlike the size of `nodes`: it also tells of nodes that were built and are
  // already gone.
  let built = 0;
  devtools.on('WebAudio.audioNodeCreated', ({ node }) => {
    nodes.add(node.nodeId);
    built++;
  });
  devtools.on('WebAudio.audioNodeWillBeDestroyed', ({ nodeId }) => nodes.delete(nodeId));
  // Enabled before `init`, so that the engine's lasting nodes are counted from the first.
  await devtools.send('WebAudio.enable');
  const alive = async () => {
    // A node that nothing refers to is reported as destroyed only once it is collected, so garbage
    // has to be cleared before counting.
    await devtools.send('HeapProfiler.collectGarbage');
    return nodes.size;
  };
  await page.evaluate(() => unit.audio.init());
  const graph = await alive();

  await page.evaluate(async () => {
    const { audio } = unit;
    for (let race = 0; race < 10; race++) {
      audio.playTrack(race % 2 ? 'tokyo' : 'ibiza');
      audio.startEngine();
      audio.startTyres();
      for (const load of [1, 1, 0]) {
        audio.engineState(0.9, load, true, 2);
        audio.tyreState(1, 30, true);
      }
      audio.shift(true);
      audio.sfx.wipeout();
      // Lets the sounds run for a moment, so that the calls below stop something already under
      // way.
      await new Promise((resolve) => setTimeout(resolve, 60));
      audio.stopMusic();
      audio.stopEngine();
      audio.stopTyres();
      audio.hush();
    }
  });
  await expect.poll(alive, PATIENT).toBe(graph);

  const before = built;
  // Guards the check above: had the races built next to nothing, an unchanged count would mean
  // little. It takes more than 20 nodes a race on average.
  expect(before).toBeGreaterThan(graph + 200);
  await page.evaluate(() => {
    const { audio } = unit;
    audio.setSfx(false);
    // These four want arguments and are called by hand below. What is left in `plain` can be
    // called with none.
    const { count, scrape, pickup, voice, ...plain } = audio.sfx;
    for (const effect of [...Object.values(plain), audio.trovao, audio.blowoff, audio.pop]) effect();
    count(3);
    scrape(1);
    pickup('nitro');
    voice('mev', 'dor');
    audio.shift(true);
    audio.falaGravada('mev', 'abateu', 0, true);
  });
  // Wanted for its round trip, not its result: reports of new nodes get time to arrive before
  // `built` is read.
  await alive();
  expect(built).toBe(before);
});

test('a browser without audio stays quiet and says so', async () => {
  const page = await openPage('/silence');
  // Both constructors go before the engine is loaded, so it has no chance to pick one up.
  await page.evaluate(() => Object.assign(globalThis, { AudioContext: undefined, webkitAudioContext: undefined }));
  await loadSource(page, 'audio/audio.ts');
  const answers = await page.evaluate(() => {
    const { audio } = unit;
    audio.resume();
    audio.suspende('pausa', true);
    audio.setMusicVol('loud');
    audio.startEngine();
    audio.engineState(1, 1, true);
    audio.stopEngine();
    audio.startTyres();
    audio.stopTyres();
    audio.sfx.crash();
    audio.preloadVoz('mev', 'abateu', 1);
    let failures = 0;
    const played = audio.playRecorded('song.ogg', 1, () => failures++);
    // Read in the same run as the call, so the failure must have been reported before
    // `playRecorded` returned.
    return [audio.init(), audio.musicVol, played, failures, audio.playTrack('tokyo'), audio.falaGravada('mev', 'abateu', 0, true)];
  });
  expect(answers).toEqual([null, 0, false, 1, undefined, false]);
});
