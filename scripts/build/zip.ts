/*
 * Writes a ZIP archive in memory: the compressed entries first, then a directory that points back
 * to them, then the end record that points to the directory. Entries keep the key order of
 * `files`.
 */
import { crc32, deflateRawSync } from 'node:zlib';

/** Midnight on 1 January 1980, the earliest time that the format can hold. */
const DATE = 0x21;
const UTF_8 = 0x800;
const VERSION = 20;
const DEFLATED = 8;

/** Packs files by their paths. The same files always give the same archive. */
export function zip(files: Record<string, Buffer>): Buffer {
  const contents: Buffer[] = [];
  const directory: Buffer[] = [];
  let offset = 0;
  for (const [path, file] of Object.entries(files)) {
    const name = Buffer.from(path);
    const data = deflateRawSync(file, { level: 9 });
    // These 26 bytes are the same in an entry's own header and in the directory. Fields not
    // written stay zero, such as the time and the length of extra data.
    const shared = Buffer.alloc(26);
    shared.writeUInt16LE(VERSION, 0);
    shared.writeUInt16LE(UTF_8, 2);
    shared.writeUInt16LE(DEFLATED, 4);
    shared.writeUInt16LE(DATE, 8);
    shared.writeUInt32LE(crc32(file), 10);
    shared.writeUInt32LE(data.length, 14);
    shared.writeUInt32LE(file.length, 18);
    shared.writeUInt16LE(name.length, 22);

    const place = Buffer.alloc(14);
    place.writeUInt32LE(offset, 10);
    directory.push(Buffer.from('PK\x01\x02'), Buffer.from([VERSION, 0]), shared, place, name);
    const entry = [Buffer.from('PK\x03\x04'), shared, name, data];
    contents.push(...entry);
    // A 5-byte name with 20 bytes of data moves it by 4 + 26 + 5 + 20 = 55. After the loop it is
    // where the directory starts.
    offset += entry.reduce((sum, { length }) => sum + length, 0);
  }
  const index = Buffer.concat(directory);
  const end = Buffer.alloc(22);
  end.write('PK\x05\x06', 'latin1');
  const count = Object.keys(files).length;
  // The count has 16 bits, so more than 65535 files throw here.
  end.writeUInt16LE(count, 8);
  end.writeUInt16LE(count, 10);
  end.writeUInt32LE(index.length, 12);
  end.writeUInt32LE(offset, 16);
  return Buffer.concat([...contents, index, end]);
}
