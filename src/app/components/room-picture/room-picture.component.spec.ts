import { TestBed } from '@angular/core/testing';
import { FileService } from '../../service/file.service';
import { painted } from '../../utils/idle';
import { RoomPictureComponent } from './room-picture.component';

it('shows a picture of the app, or photos, each in a place of its own', async () => {
  const photos = new Map<string, HTMLElement>();
  const displayImageCache = (file: string, place: HTMLElement) => photos.set(file, place);
  TestBed.configureTestingModule({
    providers: [{ provide: FileService, useValue: { displayImageCache } }],
  });
  const fixture = TestBed.createComponent(RoomPictureComponent);
  const element = fixture.nativeElement as HTMLElement;
  const show = (key: string, isDefault: boolean) => {
    fixture.componentRef.setInput('image', { key, isDefault });
    fixture.detectChanges();
    return fixture.whenStable();
  };
  const pictures = () => [...element.children].map(({ className }) => className);
  await show('living-2', true);
  expect(pictures()).toEqual(['room-bg-living-2']);
  await show('room_1', false);
  await show('room_2', false);
  // A photo's key never becomes the class: the default picture stands behind it.
  expect(pictures()).toEqual(['room-bg-living-1']);
  expect([...element.querySelectorAll('span')]).toEqual([photos.get('room_2')]);
  // A new picture gets a new turn, so `track` builds a new span instead of reusing the one before.
  expect(photos.get('room_1')).not.toBe(photos.get('room_2'));
});

it('lets the picture before fade away over the new one', async () => {
  document.documentElement.style.setProperty('--slow', '50ms');
  const fixture = TestBed.createComponent(RoomPictureComponent);
  const element = fixture.nativeElement as HTMLElement;
  const pictures = () => {
    fixture.detectChanges();
    return [...element.children].map(({ className }) => className);
  };
  // Renders the first picture before the wait, as a change fades only once the page is painted.
  pictures();
  await painted();
  fixture.componentRef.setInput('image', { key: 'living-2', isDefault: true });
  expect(pictures()).toEqual(['room-bg-living-2', 'room-bg-living-1 before']);
  // Each try runs change detection again, which brings the timer's update into the DOM.
  await vi.waitFor(() => expect(pictures()).toEqual(['room-bg-living-2']));
  document.documentElement.style.removeProperty('--slow');
});
