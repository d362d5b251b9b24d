import { createPlatform } from '../../platform/index.ts';

/**
 * The native app's stand-in of this test file. Its window stands on the global object; time is
 * real, and `platform.flush()` runs what is due. Requests for resources are answered from src/.
 */
export const platform = createPlatform({
  realm: 'shared',
  url: 'https://cards.example/',
  files: { 'https://cards.example/resources/': 'src/' },
});
