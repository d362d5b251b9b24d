/** Every configuration key of the framework. Readers add theirs here. */
export type ConfigurationKey =
  // start
  | 'kawUiDebug'
  | 'kawUiLibs'
  | 'kawUiModules'
  | 'kawUiPreload'
  | 'kawUiPreloadLibCss'
  | 'kawUiXxLibraryPreloadFiles'
  | 'kawUiXxDepCache'
  | 'kawUiOnInit'
  | 'kawUiEvtOninit'
  | 'kawUiRootComponent'
  | 'kawUiXxRootComponentNode'
  | 'kawUiApplication'
  | 'kawUiXxWaitForTheme'

  // language, formats, time
  | 'kawUiLanguage'
  | 'kawUiRtl'
  | 'kawUiTimezone'
  | 'kawUiSupportedLanguages'
  | 'kawUiActiveTerminologies'
  | 'kawUiFormatLocale'
  | 'kawUiTELKDateFormat'
  | 'kawUiTELKTimeFormat'
  | 'kawUiTELKNumberFormat'
  | 'kawUiLegacyDateFormat'
  | 'kawUiLegacyTimeFormat'
  | 'kawUiLegacyNumberFormat'
  | 'kawUiCalendarType'
  | 'kawUiCalendarWeekNumbering'

  // appearance and behaviour of controls
  | 'kawUiTheme'
  | 'kawUiThemeRoots'
  | 'kawUiAccessibility'
  | 'kawUiAnimation'
  | 'kawUiAnimationMode'
  | 'kawUiNoDuplicateIds'

  // compatibility: one more key for each feature with a version of its own
  | 'kawUiCompatVersion'
  | `kawUiCompatVersion${string}`
  | 'kawUiXxFuture'

  // components and adaptation
  | 'kawUiFlexibilityServices'
  | 'kawUiXxDesignMode'
  | 'kawUiXxDisableCustomizing'
  | 'kawUiXxNorva2Adaptation'
  | 'kawUiXxSuppressDeactivationOfControllerCode'

  // servers and security
  | 'kawClient'
  | 'kawAllowlistService'
  | 'kawWhitelistService'
  | 'kawUiAllowlistService'
  | 'kawUiWhitelistService'
  | 'kawUiFrameOptions'
  | 'kawUiSecurityTokenHandlers'

  // support and measuring
  | 'kawStatistics'
  | 'kawUiStatistics'
  | 'kawUiInspect'
  | 'kawUiOriginInfo'
  | 'kawUiSupport'
  | 'kawUiTestRecorder'
  | 'kawUiFesr'
  | 'kawUiXxE2eTrace'
  | 'kawUiXxMeasureCards';
