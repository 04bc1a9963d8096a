/*
 * Runs the file service against a simulated phone, whose kind, answers and free storage the tests
 * change to bring about refusals and failures. Most operations report through a pair of callbacks;
 * `outcome` turns these into one promise that resolves either way, so a test compares a `{ value
 * }` or `{ error }` object and catches nothing. Photos, texts, downloads, uploads and the widget
 * share follow in turn, with `fetch` mocked where the network would be used.
 */
import { TestBed } from '@angular/core/testing';
import { SimulatedFiles } from '../platform/simulated/files';
import { simulatedPhone } from '../platform/simulated/phone';
import { SimulatedWidgetShare } from '../platform/simulated/widget-share';
import { FileService } from './file.service';

/** How an operation with two callbacks ended. */
const outcome = <T>(
  start: (success: (value?: T) => void, error: (error?: unknown) => void) => void,
) =>
  new Promise<{ value: T | undefined } | { error: unknown }>((resolve) =>
    start(
      (value) => resolve({ value }),
      (error) => resolve({ error }),
    ),
  );

describe('the phone’s files', () => {
  const phone = simulatedPhone();
  let files: FileService;

  beforeEach(() => {
    // One test below leaves the kind at 'web' and the storage full, so both are set back before
    // each test.
    phone.kind = 'android';
    phone.change({ answers: {}, storageFull: false });
    files = TestBed.inject(FileService);
  });

  describe('photos of the user', () => {
    const choose = (name: string) =>
      outcome((success, error) => files.choosePhotoToCache(name, success, error));

    /** Each test has a place of its own: a photo looks after its place for a while. */
    let place = '#photo';
    // Replaces the whole body: each call gives a new element without a background image.
    // `slice(1)` takes the "#" off the selector to get the id.
    const draw = () => (document.body.innerHTML = `<i id="${place.slice(1)}"></i>`);
    beforeEach(() => {
      // The place grows by one letter for each test: '#photoo', then '#photooo'. What still runs
      // for an earlier place can't find this element.
      place += 'o';
      draw();
    });
    const background = () => document.querySelector<HTMLElement>(place)?.style.backgroundImage;

    it('are kept and shown', async () => {
      expect(await choose('room_1')).toEqual({ value: { name: 'room_1' } });
      files.showImageFromCache('room_1', place);
      // Showing a photo takes no callbacks, so the style is polled until the image is there.
      await vi.waitFor(() => expect(background()).toMatch(/^url\("?data:image\/png;base64,iVBOR/));
    });

    // The form of the error counts too: two rows expect an Error with its message, the one without
    // an answer the plain string 'error'.
    it.each([
      ['the user cancels', { answers: { photo: 'no' } }, new Error('User cancelled photos app')],
      ['there is none', { answers: { photo: 'never' } }, 'error'],
      ['the phone is full', { storageFull: true }, new Error('No space left on device')],
    ] as const)('are not taken when %s', async (_, state, error) => {
      phone.change(state);
      expect(await choose('room_2')).toEqual({ error });
    });

    it('wait for their element, and come back when the page draws it anew', async () => {
      await choose('room_1');
      document.body.innerHTML = '';
      files.showImageFromCache('room_1', place);
      // Real time passes while the element is missing, so the photo has to be still waiting when
      // `draw` adds it.
      await new Promise((resolve) => setTimeout(resolve, 20));
      draw();
      await vi.waitFor(() => expect(background()).toBeTruthy());
      // The image was on the element that is thrown away here, so the last wait ends only if the
      // service sets it again on the new one.
      draw();
      await vi.waitFor(() => expect(background()).toBeTruthy());
    });

    it('don’t overtake each other behind one element', async () => {
      await choose('room_1');
      // Spied on only after the photo is chosen, so that just the reads for showing count.
      const read = vi.spyOn(SimulatedFiles.prototype, 'readFile');
      files.showImageFromCache('room_1', place);
      // Asked for in the same turn as the first and for the same place; the two together may cost
      // one read only.
      files.showImageFromCache('room_2', place);
      await vi.waitFor(() => expect(background()).toBeTruthy());
      expect(read).toHaveBeenCalledOnce();
    });

    it('are given up when they can’t be read', async () => {
      vi.useFakeTimers();
      const read = vi.spyOn(SimulatedFiles.prototype, 'readFile').mockRejectedValue('gone');
      files.showImageFromCache('gone', place);
      // The async variant also lets promises settle between the timers. Each read fails through a
      // rejected promise, so a next attempt could not be scheduled without that.
      await vi.advanceTimersByTimeAsync(60_000);
      expect(read).toHaveBeenCalledTimes(10);
    });
  });

  it('writes, reads and lists texts', async () => {
    const name = 'actions.txt';
    // 'old' goes into the file first, 'one' replaces it and 'two' is appended, each with a line
    // break: 'one\ntwo\n' is left.
    for (const [line, replace] of [
      ['old', false],
      ['one', true],
      ['two', false],
    ] as const) {
      await outcome((success, error) => files.write(name, line, success, error, replace));
    }
    expect(await outcome((success, error) => files.read(name, success, error))).toEqual({
      value: 'one\ntwo\n',
    });
    // Reading creates a missing text, so a second file exists now. The list for '.txt' leaves it
    // out, as its ending is in capitals.
    await outcome((success, error) => files.read('empty.TXT', success, error));
    expect(await outcome((success, error) => files.getFileList('.txt', success, error))).toEqual({
      value: [{ name }],
    });
  });

  it('says when a missing text can’t be created, and that a browser has none', async () => {
    phone.change({ storageFull: true });
    const read = () => outcome((success, error) => files.read('new.txt', success, error));
    expect(await read()).toEqual({ error: 'file_error' });
    // The storage is still full, so the other error shows that the platform is what decides here.
    phone.kind = 'web';
    expect(await read()).toEqual({ error: 'platform_error' });
  });

  it('downloads bytes as they are', async () => {
    // The ends of the ASCII range and of the range above it. Passed through UTF-8 text, 128 and
    // 255 would not survive as single bytes.
    const bytes = Uint8Array.of(0, 127, 128, 255);
    const fetched = vi.spyOn(globalThis, 'fetch').mockResolvedValue(new Response(bytes));
    const url = 'https://files.example.com/ä b/x%2By.bin?v=1';
    const { value } = (await outcome<string>((success, error) =>
      files.download(url, success, error),
    )) as { value: string };
    // The "ä" and the space are encoded, while "%2B" stays as it was: encoding it again would give
    // "%252B" and ask for another file.
    expect(fetched).toHaveBeenCalledWith('https://files.example.com/%C3%A4%20b/x%2By.bin?v=1');

    // Splits behind the last slash only, since no other slash may follow up to the end. The
    // directory keeps its slash: 'a/b/c' gives 'a/b/' and 'c'.
    const [directory, name] = value.split(/(?<=\/)(?=[^/]*$)/);
    expect(name).toBe('x%2By.bin?v=1');
    // Four bytes went in. Written as UTF-8 text, the last two would take two bytes each and make
    // it six.
    expect(
      await outcome((success, error) => files.getFileSize(directory, name, success, error)),
    ).toEqual({ value: 4 });
    // The binary string has one character for each byte, with the byte as its code.
    expect(
      await outcome((success, error) => files.readAsBinary(directory, name, success, error)),
    ).toEqual({ value: '\0\x7f\x80\xff' });
  });

  it('uploads a file, or says what failed', async () => {
    const upload = (name: string) =>
      outcome((success, error) => files.upload(name, success, error));
    await outcome((success, error) => files.write('log.txt', 'x', success, error));
    const reply = vi
      .spyOn(globalThis, 'fetch')
      .mockResolvedValue(new Response('', { status: 200 }));
    expect(await upload('log.txt')).toMatchObject({ value: { responseCode: '200' } });
    // `fetch` resolves for a status of 500 as well, so the failure has to be told from the status.
    reply.mockResolvedValue(new Response('', { status: 500 }));
    expect(await upload('log.txt')).toEqual({ error: 'upload error HTTP 500' });
    // The reply is still 500, yet the error is that of the file: it is looked up before anything
    // is sent.
    expect(await upload('none.txt')).toEqual({ error: 'getFile error Entry does not exist.' });
  });

  it('writes the widget share one change after the other', async () => {
    let writing = 0;
    let atOnce = 0;
    const { write } = SimulatedWidgetShare.prototype;
    vi.spyOn(SimulatedWidgetShare.prototype, 'write').mockImplementation(async function (
      this: SimulatedWidgetShare,
      options,
    ) {
      // Counts this write before comparing, so one at a time gives 1 and an overlap at least 2.
      // The pause below keeps each write open long enough for an overlap to show.
      atOnce = Math.max(atOnce, ++writing);
      await new Promise((resolve) => setTimeout(resolve, 5));
      await write.call(this, options);
      writing--;
    });
    files.saveDataToWidget({ token: 't1', refreshToken: 'r1', homeId: 'h1' });
    files.saveDataToWidget({ token: 't2', refreshToken: 'r2' });
    // The second change names no home, so 'h1' must survive from the first: changes are merged
    // into the share. Neither save was awaited, so loading also has to come after both.
    const share = { token: 't2', refreshToken: 'r2', homeId: 'h1' };
    expect(await files.loadWidgetSharedData()).toMatchObject(share);
    expect(atOnce).toBe(1);
  });
});
