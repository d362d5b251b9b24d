/*
 * Compares the UTF-8 encoder and decoder of the adapter with those of Node, which serve as the
 * reference for valid text, broken bytes and input that arrives in pieces.
 */
import { TextDecoder, TextEncoder } from 'node:util';
import { expect, it } from 'vitest';
import { Utf8Decoder, Utf8Encoder } from '../../src/boot/adapter/utf8.ts';

/**
 * Lone surrogates have no UTF-8 form, and a leading byte order mark is dropped in decoding. The
 * long text goes through the encoder only.
 */
const texts = ['', 'card', 'Größe ✓ 😀', '\ud800 lone \udc00', '\ufeffmarked', 'x'.repeat(20_000)];

// bytes that end too early, are too long, lie outside Unicode, or stand alone
const broken = ['c3', 'e282', 'f09f98', 'c080', 'eda080', 'f4908080', '80', 'e228a1', 'fff09f9880'];

it('encodes like the platform', () => {
  for (const text of texts) {
    expect([...new Utf8Encoder().encode(text)]).toEqual([...new TextEncoder().encode(text)]);
  }
});

it('decodes like the platform, whole and in pieces', () => {
  const samples = [
    ...texts.slice(0, 5).map((text) => new TextEncoder().encode(text)),
    ...broken.map((hex) => Uint8Array.from(Buffer.from(`41${hex}42`, 'hex'))),
    ...broken.map((hex) => Uint8Array.from(Buffer.from(hex, 'hex'))),
  ];
  for (const bytes of samples) {
    const expected = new TextDecoder().decode(bytes);
    expect(new Utf8Decoder().decode(bytes)).toBe(expected);

    const stream = new Utf8Decoder();
    const pieces = Array.from(bytes, (_, index) =>
      stream.decode(bytes.subarray(index, index + 1), { stream: true }),
    );
    // The last call has no `stream` option, so it flushes a sequence left unfinished.
    expect(pieces.join('') + stream.decode()).toBe(expected);
  }
});

it('refuses broken text when it must, and starts afresh afterwards', () => {
  const decoder = new Utf8Decoder('utf-8', { fatal: true });
  expect(() => decoder.decode(Uint8Array.of(0xc3))).toThrow(TypeError);
  // The pending `c3` must be gone, or this byte would fail too.
  expect(decoder.decode(Uint8Array.of(0x41))).toBe('A');
});
