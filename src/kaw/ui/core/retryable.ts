/** After a failure, the next try asks again for all modules that could not be loaded. */
async function retryable<Result>(attempt: () => Promise<Result>): Promise<Result> {
  try {
    return await attempt();
  } catch (error) {
    kaw.ui.loader._.forgetFailures('');
    throw error;
  }
}

export default retryable;
