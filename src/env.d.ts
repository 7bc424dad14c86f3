interface ImportMetaEnv {
  readonly VITE_SERVICE_PHONE?: string;
  readonly VITE_WEB_HOST?: string;
  readonly VITE_WEB_SCHEME?: string;
}
