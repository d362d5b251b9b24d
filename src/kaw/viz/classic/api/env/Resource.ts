import createResource from '../../../api/env/createResource.ts';

/** The folders from which classic charts load their files. */
const Resource = createResource(['../../../resources/framework/langs/']);

export default Resource;
