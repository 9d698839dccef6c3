/** Names an account's private image: whose it is comes first. */
export const PRIVATE_MEDIA_PATH =
  /^[\da-f-]{36}\/[\da-f-]{36}\.(?:png|jpe?g|webp|gif|bmp|avif|hei[cf])$/i;
