/** The path of a private picture. It begins with the id of its owner's account. */
export const PRIVATE_MEDIA_PATH =
  /^[\da-f-]{36}\/[\da-f-]{36}\.(?:png|jpe?g|webp|gif|bmp|avif|hei[cf])$/i;
