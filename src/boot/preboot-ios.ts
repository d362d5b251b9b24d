import { type IosWorld, installIosAdapter } from './adapter/ios.ts';

// The first script that runs on iOS.
installIosAdapter(globalThis as unknown as IosWorld);
