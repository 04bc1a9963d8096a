import { TestBed } from '@angular/core/testing';
import { FileService } from '../../service/file.service';
import { RoomPictureComponent } from './room-picture.component';

it('shows a picture of the app, or photos, each in a place of its own', () => {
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
  };
  show('living-2', true);
  expect(element.className).toBe('room-bg-living-2');
  show('room_1', false);
  show('room_2', false);
  expect(element.className).toBe('room-bg-living-1');
  expect([...element.children]).toEqual([photos.get('room_2')]);
  expect(photos.get('room_1')).not.toBe(photos.get('room_2'));
});
