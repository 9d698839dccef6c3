import { cloudClient } from './cloudClient';
import { createCloudTaskApi } from './createCloudTaskApi';

/** Manages the signed-in user's access key for other programs. */
export const manageCloudTaskApi = createCloudTaskApi(cloudClient);
