import { describe, expect, it, vi } from 'vitest';
import { TrialHome } from './trial-home';

describe('a home that is tried out', () => {
  it('takes a list that was asked for in silence, and tells of the next change once', () => {
    const tell = vi.fn();
    const home = new TrialHome(tell, vi.fn());
    home.takeList('room', { 1: { name: '2-Hall' } });
    expect(home.rooms).toMatchObject([{ id: '1', name: '2-Hall' }]);
    home.updateRooms({ 1: { name: '2-Porch' } });
    home.updateRooms({ 1: { name: '2-Porch' } });
    expect(tell.mock.calls).toEqual([[{ source: 'engmode', action: 'update_room', id: '1' }]]);
  });
});
