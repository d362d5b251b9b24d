/*
 * Asks the navigation service about the items of a list side by side, with the action's parameters
 * resolved for each path, and gathers the paths that are to be hidden.
 */
import type { CardAction } from '../../manifest.ts';
import type { Navigation } from '../../services/Navigation.ts';
import cardLog from '../../util/cardLog.ts';
import type { BaseListContent } from '../BaseListContent.ts';

/** The paths of the items whose navigation the action's service wants hidden. One for which it fails stays. */
async function findHiddenPaths(
  content: BaseListContent,
  { service, parameters }: CardAction,
): Promise<Set<string | undefined>> {
  const name = typeof service === 'string' ? service : (service?.name ?? '');
  const paths = content
    ._getGroups()
    .flatMap(({ items }) => items.map((item) => content._getPathOf(item)));

  const answers = await Promise.all(
    paths.map(async (path) => {
      // Caught for each path, because a single rejection would make Promise.all fail for the whole
      // list.
      try {
        const resolved = content._resolve(parameters, path);
        const navigation = await content.getServiceManager()?.getService<Navigation>(name);
        return await navigation?.hidden({ parameters: resolved });
      } catch (error) {
        cardLog.error('Navigation service unavailable', error);
        return false;
      }
    }),
  );
  // Promise.all keeps the order of the paths, so the answers false and true keep only the second
  // path. An undefined answer, as without a service manager, hides nothing.
  return new Set(paths.filter((_, index) => answers[index]));
}

export default findHiddenPaths;
