import {
  mdiAlertCircleOutline,
  mdiCheck,
  mdiCheckCircleOutline,
  mdiChevronDown,
  mdiChevronLeft,
  mdiChevronRight,
  mdiClose,
  mdiCloseCircleOutline,
  mdiDotsVertical,
  mdiEyeOffOutline,
  mdiEyeOutline,
  mdiHomeLightbulbOutline,
  mdiPlus,
  mdiWechat,
} from '@mdi/js';

/**
 * The interface's own icons, one name per meaning. They come with the first page, so only what many
 * pages use stands here; the rest is in `pictures.ts`.
 */
export const icons = {
  corvant: mdiHomeLightbulbOutline,
  back: mdiChevronLeft,
  forward: mdiChevronRight,
  open: mdiChevronDown,
  close: mdiClose,
  check: mdiCheck,
  add: mdiPlus,
  more: mdiDotsVertical,
  show: mdiEyeOutline,
  conceal: mdiEyeOffOutline,
  wechat: mdiWechat,
  success: mdiCheckCircleOutline,
  fail: mdiCloseCircleOutline,
  alert: mdiAlertCircleOutline,
} as const;
