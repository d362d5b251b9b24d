import ResourceLoader from '../../../framework/common/util/ResourceLoader.ts';

/** Runs the script, and calls back once: with an error when it could not be loaded. */
function loadScript(url: string, done: (error?: unknown) => void): void {
  ResourceLoader.loadScript(url, ResourceLoader.SCRIPT, done);
}

export default loadScript;
