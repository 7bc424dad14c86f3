interface ImportMetaEnv {
  readonly VITE_INSPECTION_PATH?: string;
  readonly VITE_MAP_TILES?: string;
  readonly VITE_PROBE_IP?: string;
  readonly VITE_TEST_TEL?: string;
  readonly VITE_TEST_CODE?: string;
  readonly VITE_PLAIN_PASSWORD?: string;
  readonly VITE_CARE_PROGRAM?: string;
  readonly VITE_WASH_PROGRAM?: string;
  readonly VITE_WASH_PACKAGE?: string;
  readonly VITE_PACKAGE_FILM?: string;
  readonly VITE_DEVICE_MODEL?: string;
  readonly VITE_WITHDRAWAL_PREFIX?: string;
  readonly VITE_SERVICE_PHONE?: string;
  readonly VITE_STORE_GOODS?: string;
  readonly VITE_WEB_HOST?: string;
  readonly VITE_WEB_SCHEME?: string;
}
