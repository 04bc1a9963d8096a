/*
 * Checks the order of the fallbacks for a name: the channel's own, the first channel's, the
 * device's, then the empty text. Every case runs with the icon field both as text and as a parsed
 * value, and both must agree.
 */
import { getDeviceDisplayName } from './device-icon-util';

/**
 * An undefined name disappears in `JSON.stringify`, so the text form then has no `name` key at
 * all.
 */
const listed = (...names: unknown[]) => names.map((name) => ({ name, icon: 'fan' }));

describe('the name that a device or a channel is shown with', () => {
  it.each<[string, unknown, number | undefined, string]>([
    ['the channel’s own', listed('Hall', 'Desk'), 1, 'Desk'],
    ['that of the first channel without a channel', listed('Hall', 'Desk'), undefined, 'Hall'],
    ['that of the first for one without a name', listed('Hall', ''), 1, 'Hall'],
    ['that of the first for one past the end', listed('Hall', 'Desk'), 5, 'Hall'],
    ['that of the first for one before the start', listed('Hall', 'Desk'), -1, 'Hall'],
    ['the device’s where no channel has one', listed(undefined, ''), 1, 'Switch'],
    ['the device’s for a plain icon', 'Switch_2gang', 1, 'Switch'],
    ['the device’s for an empty list', [], 0, 'Switch'],
    ['the device’s for a list of nothing', [null], 0, 'Switch'],
    ['the device’s for a record', {}, 0, 'Switch'],
    ['the device’s for null', null, 0, 'Switch'],
  ])('is %s', (_, icon, channel, expected) => {
    // A plain icon name must not gain quotes. Null becomes the text `null`, which does not begin
    // with `[` and so counts as no list.
    const stored = typeof icon === 'string' ? icon : JSON.stringify(icon);
    expect(getDeviceDisplayName({ name: 'Switch', icon: stored }, channel)).toBe(expected);
    expect(getDeviceDisplayName({ name: 'Switch', icon }, channel)).toBe(expected);
  });

  it('is empty when there is none', () => {
    expect(getDeviceDisplayName()).toBe('');
    expect(getDeviceDisplayName({ icon: '[{"icon":"fan"}]' })).toBe('');
  });
});
