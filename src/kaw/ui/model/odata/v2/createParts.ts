/*
 * Builds the set of helper objects that one model works with, by a single call that makes one
 * instance of each class and returns them under short names. The classes shown here keep the model
 * and look up their siblings as `model._parts.<name>` when a method runs, so none has to be passed
 * to another. SubEntities, for instance, puts open values into `lateChanges`, and Submission later
 * waits for these before it sends. The model itself is imported as a type only, so that this
 * module does not load it at runtime.
 */
import { BindingUpdates } from './BindingUpdates.ts';
import { ChangeRequests } from './changes/ChangeRequests.ts';
import { EarlyChanges } from './changes/EarlyChanges.ts';
import { EntityChanges } from './changes/EntityChanges.ts';
import { EntityCreation } from './changes/EntityCreation.ts';
import { FunctionCalls } from './changes/FunctionCalls.ts';
import { InFlight } from './changes/InFlight.ts';
import { LateChanges } from './changes/LateChanges.ts';
import { LostAnswers } from './changes/LostAnswers.ts';
import { OvertakenChanges } from './changes/OvertakenChanges.ts';
import { SubEntities } from './changes/SubEntities.ts';
import { Submission } from './changes/Submission.ts';
import { EntityKeys } from './entities/EntityKeys.ts';
import { EntityPaths } from './entities/EntityPaths.ts';
import { EntityStore } from './entities/EntityStore.ts';
import { MetadataValues } from './entities/MetadataValues.ts';
import { Reading } from './entities/Reading.ts';
import { SelectExpand } from './entities/SelectExpand.ts';
import { ModelMessages } from './ModelMessages.ts';
import type { ODataModel } from './ODataModel.ts';
import { Dispatcher } from './requests/Dispatcher.ts';
import { Outcomes } from './requests/Outcomes.ts';
import { RequestFactory } from './requests/RequestFactory.ts';
import { RequestQueues } from './requests/RequestQueues.ts';
import { Responses } from './requests/Responses.ts';
import { RetryAfter } from './requests/RetryAfter.ts';
import { SecurityToken } from './requests/SecurityToken.ts';
import { ServiceAccess } from './requests/ServiceAccess.ts';
import { ServiceAnnotations } from './ServiceAnnotations.ts';
import { ServiceDocuments } from './ServiceDocuments.ts';

/**
 * Derived from the object below, so that a part added or renamed there changes the type at once,
 * and callers that use an old name fail to compile.
 */
export type Parts = ReturnType<typeof createParts>;

/** Those who do the work of a model. They meet in its state, and call each other through it. */
function createParts(model: ODataModel) {
  // The entries are made from top to bottom, and nobody has the object before the last one is
  // done: a constructor must not reach for a sibling, but leave that to its methods. Some parts
  // hold state of their own, such as the saved predicates in `keys` or the sent values in
  // `subEntities`, so a second call would give parts that know nothing of it. Only `inFlight` is
  // made without the model.
  return {
    access: new ServiceAccess(model),
    annotations: new ServiceAnnotations(model),
    changeRequests: new ChangeRequests(model),
    changes: new EntityChanges(model),
    creation: new EntityCreation(model),
    dispatcher: new Dispatcher(model),
    earlyChanges: new EarlyChanges(model),
    documents: new ServiceDocuments(model),
    factory: new RequestFactory(model),
    functions: new FunctionCalls(model),
    inFlight: new InFlight(),
    keys: new EntityKeys(model),
    lateChanges: new LateChanges(model),
    lostAnswers: new LostAnswers(model),
    messages: new ModelMessages(model),
    metadataValues: new MetadataValues(model),
    outcomes: new Outcomes(model),
    overtaken: new OvertakenChanges(model),
    paths: new EntityPaths(model),
    queues: new RequestQueues(model),
    reading: new Reading(model),
    responses: new Responses(model),
    retryAfter: new RetryAfter(model),
    selection: new SelectExpand(model),
    store: new EntityStore(model),
    subEntities: new SubEntities(model),
    submission: new Submission(model),
    token: new SecurityToken(model),
    updates: new BindingUpdates(model),
  };
}

export default createParts;
