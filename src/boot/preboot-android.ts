import { type AndroidWorld, installAndroidAdapter } from './adapter/android.ts';

// The first script that runs on Android.
installAndroidAdapter(globalThis as unknown as AndroidWorld);
