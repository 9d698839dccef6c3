import { cloudClient } from './cloudClient';
import { createCloudTaskApi } from './createCloudTaskApi';

/** Manages the signed-in user's key for the tools that reach their data from outside. */
export const manageCloudTaskApi = createCloudTaskApi(cloudClient);
