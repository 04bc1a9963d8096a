/*
 * Opens the naming of each device type under its default name, once per language, and expects that
 * it could be saved straight away. The stub supplies a room and reports no duplicates, so a
 * refusal comes from the names themselves.
 */
import { TestBed } from '@angular/core/testing';
import { DEVICE_TYPES, type DeviceType } from '../../../service/device/device-types';
import { UIDataService } from '../../../service/helper/ui-data.service';
import { TextService } from '../../../service/text.service';
import { LANGUAGES } from '../../../utils/languages';
import { firstChannels } from './first-names';
import { NewNames } from './new-names';

it.each(LANGUAGES)('takes each name that the app itself proposes, in %s', async (language) => {
  const uiData = {
    getRoomById: () => ({}),
    getRoomNameById: () => ({ roomName: 'Hall' }),
    isDeviceInRoom: () => false,
    duplicateDeviceName: () => false,
  };
  TestBed.configureTestingModule({
    providers: [NewNames, { provide: UIDataService, useValue: uiData }],
  });
  const texts = TestBed.inject(TextService);
  await texts.use(language);
  const names = TestBed.inject(NewNames);
  // Collects the refused types, so a failure shows them all at once. Support 7 sets all three
  // bits, so a thermostat brings all its parts.
  const refused = ['a_c' as DeviceType, ...DEVICE_TYPES].filter((type) => {
    const name = texts.find(`device_default_name.${type}`) ?? texts.get(`device_type.${type}`);
    const thing = { type, name, payload: { support: 7 } };
    names.begin('id', thing, firstChannels(thing, texts), 'room');
    return !names.canSave();
  });
  expect(refused).toEqual([]);
});
