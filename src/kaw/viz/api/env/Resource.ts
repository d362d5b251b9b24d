import createResource from './createResource.ts';

/** `kaw.viz.api.env.Resource`: the folders from which charts load their files. */
const Resource = createResource(['../../../resources/langs/sdk/']);

export default Resource;
