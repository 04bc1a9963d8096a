import { record, type Shaped, text } from '../../utils/shape';

/** Credentials for the cloud's message broker and video service, good for a short while. */
export const credentials = record({
  /** The broker's host; its fourth label is the region. */
  endpoint: text,
  awsAccessKeyId: text,
  awsSecretAccessKey: text,
  sessionToken: text,
});
export type IotToken = Shaped<typeof credentials>;
