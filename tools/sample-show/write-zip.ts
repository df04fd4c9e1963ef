import { crc32, deflateRawSync } from "node:zlib";

export type ZipFile = { readonly path: string; readonly bytes: Uint8Array };

const STORED = 0;
const DEFLATED = 8;
const NAMES_ARE_UTF8 = 0x0800;
const VERSION_WITH_DEFLATE = 20;
/** 1 January 1980, the first date in ZIP files. Always the same, so that equal content results in equal bytes. */
const FIRST_DATE = 0x21;
/** Compression ratio above which readers of show packages refuse a file as an attack. */
const MAX_COMPRESSION_RATIO = 100;

/** Creates a simple ZIP archive with the files in the given order. */
export function writeZip(files: readonly ZipFile[]): Uint8Array {
  const parts: Uint8Array[] = [];
  const directory: Uint8Array[] = [];
  let offset = 0;
  for (const { path, bytes } of files) {
    const name = Buffer.from(path);
    const { method, data } = compress(path, bytes);
    const common = Buffer.alloc(26);
    common.writeUInt16LE(VERSION_WITH_DEFLATE, 0);
    common.writeUInt16LE(NAMES_ARE_UTF8, 2);
    common.writeUInt16LE(method, 4);
    common.writeUInt16LE(FIRST_DATE, 8);
    common.writeUInt32LE(crc32(bytes), 10);
    common.writeUInt32LE(data.byteLength, 14);
    common.writeUInt32LE(bytes.byteLength, 18);
    common.writeUInt16LE(name.byteLength, 22);
    parts.push(uint32(0x04034b50), common, name, data);
    directory.push(
      uint32(0x02014b50),
      uint16(VERSION_WITH_DEFLATE),
      common,
      Buffer.alloc(10),
      uint32(offset),
      name,
    );
    offset += 4 + common.byteLength + name.byteLength + data.byteLength;
  }
  const directoryBytes = Buffer.concat(directory);
  const end = [
    uint32(0x06054b50),
    Buffer.alloc(4),
    uint16(files.length),
    uint16(files.length),
    uint32(directoryBytes.byteLength),
    uint32(offset),
    uint16(0),
  ];
  return Buffer.concat([...parts, directoryBytes, ...end]);
}

// Pictures and sounds are compressed already.
function compress(path: string, bytes: Uint8Array): { readonly method: number; readonly data: Uint8Array } {
  if (!path.endsWith(".json")) return { method: STORED, data: bytes };
  const data = deflateRawSync(bytes);
  const isTooDense = bytes.byteLength > data.byteLength * MAX_COMPRESSION_RATIO;
  return isTooDense ? { method: STORED, data: bytes } : { method: DEFLATED, data };
}

function uint16(value: number): Uint8Array {
  const bytes = Buffer.alloc(2);
  bytes.writeUInt16LE(value);
  return bytes;
}

function uint32(value: number): Uint8Array {
  const bytes = Buffer.alloc(4);
  bytes.writeUInt32LE(value);
  return bytes;
}
