import type { AppMessage } from '../../service/helper/message.service';

/** What a message means for cards: one device has a new state, or all must be read anew. */
export function homeChange({ source, action }: AppMessage): 'device' | 'all' | undefined {
  if (source === 'home') return action === 'update' ? 'all' : undefined;
  if (source !== 'app') return undefined;
  switch (action) {
    case 'update_device':
      return 'device';
    case 'add_device':
    case 'delete_device':
    case 'update_room':
    case 'things_update':
      return 'all';
  }
  return undefined;
}
