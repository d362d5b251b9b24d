/**
 * Takes a card from its manifest to its parts: loads the manifest and the extension, resolves
 * parameters and destinations, and has the settings applied. However that goes, the card ends up
 * ready, if only with an error. A run whose manifest has been replaced stops without a word.
 */

import requireModule from '../../../../base/util/requireModule.ts';
import isBindingSyntaxComplex from '../../../base/isBindingSyntaxComplex.ts';
import unfinishedWork from '../../../base/unfinishedWork.ts';
import type { Extension } from '../../Extension.ts';
import type { CardManifest, ConfigurationSection, ParameterDefinition } from '../../manifest.ts';
import BindingResolver from '../../util/BindingResolver.ts';
import cardLog from '../../util/cardLog.ts';
import errorMessages from '../../util/errorMessages.ts';
import { Manifest, type ParameterValues } from '../../util/Manifest.ts';
import isDiverted from '../../util/request/isDiverted.ts';
import Utils from '../../util/Utils.ts';
import type { Card } from '../Card.ts';
import applySettings from './applySettings.ts';
import loadAhead from './loadAhead.ts';
import measures from './measures.ts';
import offerChartInterface from './offerChartInterface.ts';

/** Awaits a value, and throws where the run has been replaced meanwhile. */
type Step = <Value>(pending: Value | Promise<Value>) => Promise<Value>;

/** Ends a run that nobody waits for any more. */
const ABORTED = new Error('Card is destroyed!');

export class ManifestProcessing {
  private readonly card: Card;
  private wrapper: Manifest | undefined;
  private phase: 'idle' | 'running' | 'applied' = 'idle';
  /** Stands for the run that is at work; none after the card's end. */
  private run: object | undefined;
  private isReady = false;
  private needsManifest = false;
  private needsParameters = false;
  /** Counts changes of parameters and filters, which may come while a run waits. */
  private inputVersion = 0;
  private contextParameters: ParameterValues = {};
  private severeErrors: string[] = [];
  private enterHome: ((keepsUrl: boolean) => void) | undefined;

  constructor(card: Card) {
    this.card = card;
  }

  /** The next start begins with the manifest. */
  invalidateManifest(): void {
    this.needsManifest = true;
  }

  /** Whether the card still shows a manifest that its next rendering replaces. */
  isOutdated(): boolean {
    return this.needsManifest;
  }

  /** The next start applies the settings again. */
  invalidateParameters(): void {
    this.needsParameters = true;
    this.inputVersion++;
  }

  /** Whether the next rendering has something to start. */
  isPending(): boolean {
    return this.needsManifest || this.needsParameters;
  }

  isManifestPending(): boolean {
    return this.needsManifest;
  }

  isManifestReady(): boolean {
    return this.isReady;
  }

  getWrapper(): Manifest | undefined {
    return this.wrapper;
  }

  /** The card's own value at a path of the processed manifest: only to be read. */
  get<Value = unknown>(path: string): Value | undefined {
    return this.wrapper?.get<Value>(path);
  }

  getConfiguration(): ConfigurationSection {
    return this.get('/kaw.card/configuration') ?? {};
  }

  getProcessedParameters(): Record<string, ParameterDefinition> {
    return this.wrapper?.getProcessedParameters(this.getParameterValues()) ?? {};
  }

  /** Names in binding texts are those of the extension's modules, which another card with this id has, too. */
  enterOwnCode(): void {
    this.enterHome?.(true);
  }

  /** What has gone wrong with the present manifest. */
  getSevereErrors(): string[] {
    return [...this.severeErrors];
  }

  logSevereError(message: string): void {
    this.severeErrors.push(message);
    cardLog.error(message);
  }

  /** Does what has been asked for since the last start. */
  start(): void {
    const { card, needsManifest, needsParameters } = this;
    const manifest = card.getManifest();
    if (needsManifest && !card._outbox.isEmpty) {
      card._outbox.whenEmpty(() => card.isDestroyed() || card.invalidate());
      return;
    }
    this.needsManifest = false;
    this.needsParameters = false;
    if (!needsManifest && !needsParameters) {
      return;
    }
    if (!isBindingSyntaxComplex()) {
      this.logSevereError(
        "Cannot parse manifest. Complex binding syntax is not enabled - To enable it, set the 'compatVersion' configuration option to 'edge', e.g.: data-kaw-ui-compatVersion='edge' - kaw.ui.integration.widgets.Card",
      );
    }

    // a run that is at work takes new parameters along
    if (!needsManifest && this.phase === 'running') {
      return;
    }
    card._readiness.restart();
    if (!needsManifest && this.canReapply()) {
      this.reapply(false);
    } else if (manifest) {
      this.createManifest(manifest, card.getBaseUrl());
    } else if (this.run) {
      this.cleanUp();
    }
  }

  createManifest(manifest: CardManifest | string, baseUrl?: string | null): void {
    this.needsManifest = false;
    this.cleanUp();
    this.perform(async (step) => {
      await step(this.load(manifest, baseUrl, step));
      if (this.isReady) {
        await this.applyManifest(step);
      }
    });
  }

  /** What is no binding, or is read only once, takes parts that are built anew. */
  followFilters(): void {
    this.inputVersion++;
    if (this.canReapply() && this.wrapper?.isMadeForFilters()) {
      this.card._readiness.restart();
      this.reapply(true);
    }
  }

  /** Stops the run that is at work, if there is one. The next start begins with the manifest. */
  abandon(): void {
    if (this.phase === 'running') {
      this.run = {};
      this.phase = 'idle';
      this.needsManifest = true;
    }
  }

  destroy(): void {
    this.cleanUp();
  }

  /** Parts that were built without the means to get data would be empty. */
  private canReapply(): boolean {
    return this.phase === 'applied' && !!this.card.getDataProviderFactory();
  }

  private reapply(keepsFilters: boolean): void {
    this.perform(async (step) => {
      await this.resolvePlaceholders(step, keepsFilters);
      unfinishedWork.guard(() => applySettings(this.card, keepsFilters));
    });
  }

  /** Runs the work, which awaits everything through `step`. */
  private async perform(work: (step: Step) => Promise<void>): Promise<void> {
    const run = {};
    this.run = run;
    this.phase = 'running';
    const step: Step = async (pending) => {
      const [outcome] = await Promise.allSettled([pending]);
      if (this.run !== run) {
        throw ABORTED;
      }
      return outcome.status === 'fulfilled' ? outcome.value : Promise.reject(outcome.reason);
    };

    try {
      await work(step);
    } catch (error) {
      if (this.run === run) {
        this.phase = 'idle';
        this.card._errors.fail(errorMessages.configurationError(error, this.card));
      }
    }
  }

  /** With a manifest at hand, the card goes on whatever else has failed. */
  private async load(
    manifest: CardManifest | string,
    baseUrl: string | null | undefined,
    step: Step,
  ): Promise<void> {
    const { card } = this;
    const isUrl = typeof manifest === 'string';
    const opener = card.getOpener();
    const named = card._opening?.manifest;
    measures.start(card);
    try {
      // a manifest is code: data picks one of "forms/{kind}.json", and no answer of a partner behind the same server
      if (opener && named && (await step(isDiverted(named, opener)))) {
        throw new Error('Data leads the address of the manifest elsewhere.');
      }
      const changes = card.getManifestChanges();
      const wrapper = new Manifest('kaw.card', isUrl ? null : manifest, baseUrl, changes);
      this.wrapper = wrapper;
      await step(wrapper.load({ manifestUrl: isUrl ? manifest : undefined }));
      if (!wrapper.get('/kaw.app/id')) {
        this.logSevereError('Card kaw.app/id entry in the manifest is mandatory');
      }
      await step(Promise.all([wrapper.loadDependenciesAndIncludes(), loadAhead(wrapper)]));

      measures.end(card, 'initManifest');
      this.isReady = true;
      card.fireManifestReady();
      await this.loadExtension(step);
    } catch (error) {
      await step(undefined);
      this.logSevereError(Utils.messageOf(error));
      this.isReady = !!this.wrapper?.getJson();
      if (!this.isReady) {
        this.phase = 'idle';
        card._errors.fail(errorMessages.manifestError(error));
      }
    }
  }

  private async loadExtension(step: Step): Promise<void> {
    const { card } = this;
    const path = this.get<string>('/kaw.card/extension');
    if (!path) {
      return;
    }
    const isOwn = !path.startsWith('module:');
    const name = isOwn ? this.toModuleName(path) : path.slice('module:'.length);
    this.enterHome = kaw.ui.loader._.rememberHome(name);
    offerChartInterface();
    // the device may have been offline: the next refresh asks again, also for what the module needs
    const forgetFailures = () =>
      kaw.ui.loader._.forgetFailures(isOwn ? this.toModuleName('') : name, true);
    const loading = requireModule<typeof Extension>(name).catch((reason) => {
      forgetFailures();
      const cause = Utils.messageOf(reason);
      throw new Error(`Failed to load ${name}. Check if the path is correct. Reason: ${cause}`);
    });

    const ExtensionClass = await step(loading);
    if (typeof ExtensionClass !== 'function') {
      forgetFailures();
      throw new Error(`The value of the extension module ${name} is not a class.`);
    }
    if (typeof ExtensionClass.prototype?._setCard !== 'function') {
      throw new Error(
        `The class of the module ${name} does not extend kaw.ui.integration.Extension.`,
      );
    }
    const extension = new ExtensionClass();
    extension._setCard(card, card._limitedInterface);
    card.setAggregation('_extension', extension);
  }

  /**
   * The name of a module beside the manifest, by which others find it too. From now on it loads from the
   * base of this card.
   */
  toModuleName(path: string): string {
    this.wrapper?._registerManifestModulePath();
    return `${this.get<string>('/kaw.app/id')?.replaceAll('.', '/')}/${path.replace(/^(\.\/)+/, '')}`;
  }

  private async applyManifest(step: Step): Promise<void> {
    const { card } = this;
    if (!this.get('/kaw.card')) {
      this.logSevereError("There must be a 'kaw.card' section in the manifest.");
    }
    card._models.addTexts(this.wrapper?.getResourceBundle());
    card._models.internal.context.resetHostProperties();
    await this.resolveContextParameters(step);

    const type = this.get('/kaw.app/type');
    if (type && type !== 'card') {
      cardLog.error("kaw.app/type entry in manifest is not 'card'");
    }
    await this.resolvePlaceholders(step, false);
    card._data.createFactory(this.getConfiguration().csrfTokens);
    card._models.registerNamed(this.wrapper?.findDataSections() ?? []);
    card.getExtension()?.onCardReady();
    if (!card.isDestroyed()) {
      unfinishedWork.guard(() => applySettings(card, false));
    }
  }

  /** The first reading makes the model ask the host; the second finds the answers. */
  private async resolveContextParameters(step: Step): Promise<void> {
    const { card } = this;
    const texts = Object.entries(this.getConfiguration().parameters ?? {})
      .map(([name, definition]) => [name, definition?.value])
      .filter(([, value]) => typeof value === 'string' && value.includes('{context>'));
    if (texts.length > 0) {
      // the result is data, in which no destination would be filled in any more
      card._data.createDestinations(this.getConfiguration().destinations);
      const written = await step(card.processDestinations(Object.fromEntries(texts)));
      const resolve = () => BindingResolver.resolveValue(written, card, '/');
      resolve();
      await step(card._models.internal.context.waitForPendingProperties());
      this.contextParameters = resolve();
    }
  }

  /** Ends with the latest parameters and filters in the manifest, and with its destinations. */
  private async resolvePlaceholders(step: Step, keepsFilters: boolean): Promise<void> {
    const { card } = this;
    const wrapper = this.wrapper!;
    let version: number;
    do {
      version = this.inputVersion;
      this.needsParameters = false;
      wrapper.processParameters(this.getParameterValues(), this.getDataParameterNames());
      if (wrapper.hasFilterPlaceholders()) {
        wrapper.processFilters(keepsFilters ? card._filters.getValues() : new Map());
      }
      card._data.createDestinations(this.getConfiguration().destinations);
      wrapper.setJson(await step(card.processDestinations(wrapper.getJson())));
    } while (version !== this.inputVersion);
    this.phase = 'applied';
  }

  private getParameterValues(): ParameterValues {
    return { ...this.contextParameters, ...this.card.getParameters() };
  }

  /** Context values are data. So are all parameters of a card that another has opened. */
  private getDataParameterNames(): string[] {
    const given = this.card.getParameters() ?? {};
    const isChild = !!this.card.getOpenerReference();
    return Object.keys(this.getParameterValues()).filter(
      (name) => isChild || !Object.hasOwn(given, name),
    );
  }

  private cleanUp(): void {
    const { card } = this;
    this.run = undefined;
    this.phase = 'idle';
    this.isReady = false;
    this.contextParameters = {};
    this.severeErrors = [];
    this.enterHome = undefined;
    this.wrapper?.destroy();
    this.wrapper = undefined;

    card._parts.destroy();
    card._data.reset();
    card._models.reset();
    card.destroyAggregation('_extension');
    for (const definition of card._guestEntries) {
      definition.destroy();
    }
    card._guestEntries.clear();
  }
}

export default ManifestProcessing;
