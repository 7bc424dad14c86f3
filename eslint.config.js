import ts from 'typescript-eslint';
import vue from 'eslint-plugin-vue';

/** Forbids imports from the folders in `from`. With `types`, `import type` is allowed. */
const forbidImports = (files, ...groups) => ({
  files,
  ignores: ['**/*.test.ts'],
  rules: {
    '@typescript-eslint/no-restricted-imports': [
      'error',
      {
        patterns: groups.map(({ from, types = false, message }) => ({ group: from, allowTypeImports: types, message })),
      },
    ],
  },
});
const outsideSrc = {
  from: ['**/host/**', '**/standin/**', '**/tests/**', '**/tools/**'],
  message: 'src must not import from host, standin, tests or tools.',
};
const httpClient = {
  from: ['@/engine/http'],
  types: true,
  message: 'Send requests with the functions in widget/script/url.',
};
const parts = [
  'account',
  'car-care',
  'dashcam',
  'energy',
  'insurance',
  'mall',
  'mutual-aid',
  'partner',
  'promotions',
  'shared',
  'shell',
  'vehicles',
];

export default ts.config(
  { ignores: ['dist', 'gallery', 'node_modules', 'src/components.d.ts'] },
  ...ts.configs.recommended,
  ...vue.configs['flat/recommended'],
  {
    files: ['**/*.vue', '**/*.ts', '**/*.js', '**/*.mjs'],
    languageOptions: { parserOptions: { parser: ts.parser } },
    rules: {
      'no-console': ['error', { allow: ['error', 'warn'] }],
      'no-undef': 'off',
      'one-var': ['error', 'never'],
      '@typescript-eslint/no-explicit-any': 'error',
      // `pages.ts` files use inline `import('…')` types.
      '@typescript-eslint/consistent-type-imports': ['error', { disallowTypeAnnotations: false }],
      '@typescript-eslint/no-empty-object-type': 'off',
      '@typescript-eslint/no-unused-vars': ['error', { argsIgnorePattern: '^_' }],
      '@typescript-eslint/no-unused-expressions': 'off',
      'vue/no-v-html': 'error',
      'vue/enforce-style-attribute': ['error', { allow: ['scoped'] }],
      'vue/multi-word-component-names': 'off',
      'vue/require-default-prop': 'off',
      'vue/one-component-per-file': 'off',
      'vue/require-render-return': 'off',
      // `npm run format` does these, and the order of attributes is free.
      'vue/max-attributes-per-line': 'off',
      'vue/singleline-html-element-content-newline': 'off',
      'vue/multiline-html-element-content-newline': 'off',
      'vue/html-self-closing': 'off',
      'vue/html-closing-bracket-newline': 'off',
      'vue/first-attribute-linebreak': 'off',
      'vue/html-indent': 'off',
      'vue/attributes-order': 'off',
    },
  },
  { files: ['src/widget/parts/RichText.vue'], rules: { 'vue/no-v-html': 'off' } },
  forbidImports(['src/engine/**'], outsideSrc, {
    from: ['@/widget/**', '@/screens/**', '**/widget/**', '**/screens/**'],
    message: 'src/engine must not import from src/widget or src/screens.',
  }),
  forbidImports(['src/widget/**'], outsideSrc, {
    from: ['@/screens/**', '**/screens/**'],
    message: 'src/widget must not import from src/screens. Move shared code to src/widget.',
  }),
  forbidImports(['src/panel/**', 'src/*.{ts,vue}'], outsideSrc),
  ...parts.map(part =>
    forbidImports([`src/screens/${part}/**`], outsideSrc, httpClient, {
      from: parts
        .filter(other => other !== part)
        .flatMap(other => [`@/screens/${other}/**`, `../${other}/**`, `../../${other}/**`]),
      types: true,
      message: 'Parts of the app may import only types from each other. Move shared code to src/widget.',
    }),
  ),
  forbidImports(['standin/**'], { from: ['@/**'], types: true, message: 'Stand-ins may import only types from src.' }),
);
