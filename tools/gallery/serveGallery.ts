/** Serves the gallery's page, a build and the cards to this machine alone. */
import { once } from 'node:events';
import { readdirSync, readFileSync, statSync } from 'node:fs';
import { createServer, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { basename, dirname, extname, join } from 'node:path';
import storedAnswer from '../../platform/storedAnswer.ts';

export interface Gallery {
  url: string;
  close(): void;
}

const here = import.meta.dirname;
const examples = join(here, '../../examples');

const CONTENT_TYPES = new Map([
  ['.css', 'text/css'],
  ['.html', 'text/html'],
  ['.js', 'text/javascript'],
  ['.jpg', 'image/jpeg'],
  ['.json', 'application/json'],
  ['.svg', 'image/svg+xml'],
  ['.woff2', 'font/woff2'],
  ['.xml', 'application/xml'],
]);

/** The port 0 is any that is free. Manifest files of others are shown in place of the cards here. */
export async function serveGallery(
  dist: string,
  port = 0,
  manifests: string[] = [],
): Promise<Gallery> {
  const folders = manifests.map((file) => dirname(file));
  const ownCards = manifests.map((file, index) => [
    `card${index + 1}`,
    `own/${index}/${encodeURIComponent(basename(file))}`,
  ]);
  const server = createServer((request, response) => {
    // parsing resolves every "..", and the path is not decoded: it can't lead out of a folder
    const { pathname } = new URL(`http://localhost${request.url}`);

    if (pathname === '/cards.json') {
      const cards = manifests.length > 0 ? Object.fromEntries(ownCards) : findCards();
      send(response, '.json', JSON.stringify(cards));
    } else if (pathname.startsWith('/own/')) {
      const [index, ...path] = pathname.split('/').slice(2);
      // a name that has been decoded is a name still, and no path
      const names = path.map((part) => basename(decodeURIComponent(part)));
      sendFile(response, join(folders[Number(index)] ?? here, ...names));
    } else {
      sendFile(response, fileOf(pathname, dist));
    }
  });
  await once(server.listen(port, '127.0.0.1'), 'listening');

  return {
    url: `http://127.0.0.1:${(server.address() as AddressInfo).port}/`,
    close: () => server.close().closeAllConnections(),
  };
}

/** The URL of each manifest, by the name of its card. */
export function findCards(): Record<string, string> {
  const ofExamples = readdirSync(examples).map((name) => [name, `examples/${name}/manifest.json`]);
  const ofSpecimens = readdirSync(join(here, 'specimens')).map((name) => [
    name,
    `specimens/${name}/manifest.json`,
  ]);
  return Object.fromEntries([...ofExamples, ...ofSpecimens]);
}

function fileOf(path: string, dist: string): string {
  if (path === '/runtime.js' || path.startsWith('/resources/')) {
    return join(dist, path);
  }
  return path.startsWith('/examples/')
    ? join(examples, '..', path)
    : join(here, path === '/' ? 'index.html' : path);
}

/** A folder stands for a service, which answers the request for a token. */
function sendFile(response: ServerResponse, file: string): void {
  const stored = storedAnswer(file);
  if (stored) {
    response.writeHead(200, stored.headers).end(stored.body);
    return;
  }
  try {
    if (statSync(file).isDirectory()) {
      response.writeHead(200, { 'X-CSRF-Token': 'gallery' }).end();
    } else {
      send(response, extname(file), readFileSync(file));
    }
  } catch {
    response.writeHead(404).end();
  }
}

function send(response: ServerResponse, extension: string, body: string | Buffer): void {
  const type = CONTENT_TYPES.get(extension) ?? 'text/plain';
  response.writeHead(200, { 'Content-Type': `${type}; charset=utf-8` }).end(body);
}
