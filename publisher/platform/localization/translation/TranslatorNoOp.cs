/*
 * Answers every translator call with a fixed value and loads no strings. Text methods return an
 * empty string, token methods return null and existence checks return false, whatever the
 * arguments. The TK overloads without a count are inherited: they call the overrides here with a
 * null count, so they return null too.
 */
using Quenza.Core.Util;

namespace Quenza.Content.QLocalization;

/// <summary>A translator for programs without localized strings.</summary>
public class TranslatorNoOp : TranslatorBase
{
    public override LookupStringInterceptor? LookupStringInterceptor { get; set; }

    /// <summary>
    /// The return type is narrowed from string? to string, so code that holds this class directly
    /// needs no null check, unlike code that goes through TranslatorBase.
    /// </summary>
    public override string T(string bundleName, string key, params object?[]? replacements) => "";

    public override string TNamed(string bundleName, string key, IReadOnlyDictionary<string, object?>? namedReplacements) => "";

    public override string TNamed2(string bundleName, string key, params object?[]? namedReplacements) => "";

    public override LocalizerToken? TK(string bundleName, string key, string? attribute, decimal? count) => null;

    public override LocalizerToken? TK(string bundleName, string key, decimal? count) => null;

    public override LocalizerToken? TN(string name, Gender? gender) => null;

    public override LocalizerToken? TS(Gender? gender) => null;

    /// <summary>
    /// The result does not depend on the input: even a text shorter than the limit comes back
    /// empty, not unchanged.
    /// </summary>
    public override string Truncate(string str, int limit, int modRange) => "";

    public override string GetOriginalString(string bundleName, string key) => "";

    public override bool Exists(string bundleName, string key) => false;

    public override bool Exists(string bundleName) => false;

    public override string T(Locale locale, string bundleName, string key, params object?[]? replacements) => "";

    public override string TNamed(Locale locale, string bundleName, string key, IReadOnlyDictionary<string, object?>? namedReplacements) =>
        "";

    public override string TNamed2(Locale locale, string bundleName, string key, params object?[]? namedReplacements) => "";

    public override LocalizerToken? TK(Locale locale, string bundleName, string key, decimal? count) => null;

    public override LocalizerToken? TN(Locale locale, string name, Gender? gender) => null;

    public override bool Exists(Locale locale, string bundleName, string key) => false;

    /// <summary>
    /// Reports success because nothing is loaded that could fail. Exists still returns false
    /// afterwards.
    /// </summary>
    public override Result<LoadError> ReloadStrings(Locale? locale = null, string? bundleName = null) => Result<LoadError>.Success();

    public override void UnloadStrings(Locale? locale = null, string? bundleName = null)
    {
    }
}
