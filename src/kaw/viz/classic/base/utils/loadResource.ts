import ResourceLoader, {
  type ResourceRequest,
} from '../../../framework/common/util/ResourceLoader.ts';

export interface FolderRequest extends Omit<ResourceRequest, 'getUrl' | 'getCssFile'> {
  getUrl(folder: string, id: string): string;
}

/**
 * Loads a language or a template from every folder, also where older folders have been moved to. What
 * has been loaded before completes within the call; `onComplete` gets the folders that failed.
 */
function loadResource(request: FolderRequest): void {
  ResourceLoader.loadResource({
    ...request,
    followsMoves: true,
    getUrl: (folder, id) => ({ path: request.getUrl(folder, id), originalPath: folder }),
  });
}

export default loadResource;
