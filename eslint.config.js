import ts from 'typescript-eslint';
import vue from 'eslint-plugin-vue';

/** Which folders a file may not import from. `types` may still be taken with `import type`. */
const border = (files, ...groups) => ({
  files, ignores: ['**/*.test.ts'],
  rules: { '@typescript-eslint/no-restricted-imports': ['error', { patterns: groups.map(({ from, types = false, message }) => ({ group: from, allowTypeImports: types, message })) }] },
});
const tests = { from: ['**/host/**', '**/standin/**', '**/tests/**', '**/tools/**'], message: 'The app knows nothing of its host, stand-ins, tests and tools.' };
const client = { from: ['@/engine/http'], types: true, message: 'Ask the servers through the request functions of widget/script/url.' };
const parts = ['account', 'car-care', 'dashcam', 'energy', 'insurance', 'mall', 'mutual-aid', 'partner', 'promotions', 'shared', 'shell', 'vehicles'];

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
      '@typescript-eslint/no-explicit-any': 'error',
      // The lists of pages name each page's parameter where they load it.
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
      // How lines are laid out is the writer's care.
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
  border(['src/engine/**'], tests, { from: ['@/widget/**', '@/screens/**', '**/widget/**', '**/screens/**'], message: 'The engine knows nothing of the app.' }),
  border(['src/widget/**'], tests, { from: ['@/screens/**', '**/screens/**'], message: 'What pages and widgets share belongs into widget/.' }),
  border(['src/panel/**', 'src/*.{ts,vue}'], tests),
  ...parts.map(part => border([`src/screens/${part}/**`], tests, client, {
    from: parts.filter(other => other !== part).flatMap(other => [`@/screens/${other}/**`, `../${other}/**`, `../../${other}/**`]), types: true,
    message: 'Parts of the app share types only. What both need moves down to widget/.',
  })),
  border(['src/screens/public/**'], tests, client),
  border(['standin/**'], { from: ['@/**'], types: true, message: 'A stand-in takes types alone from the app.' }),
);
