import { existsSync, readFileSync } from 'node:fs';

/**
 * What a service answers where headers count: beside a missing file "Orders" there can be "Orders.http", with
 * headers and, behind an empty line, the body.
 */
function storedAnswer(file: string): { headers: Record<string, string>; body: string } | undefined {
  if (!existsSync(`${file}.http`)) {
    return undefined;
  }
  const [head = '', body = ''] = readFileSync(`${file}.http`, 'utf8').split(/\n\n(.*)/s);
  const headers = head.split('\n').map((line) => line.split(/: ?(.*)/s, 2));
  return { headers: Object.fromEntries(headers), body };
}

export default storedAnswer;
