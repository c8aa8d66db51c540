/*
 * Checks that the settings hold a usable configuration for the web store. Validate first makes
 * sure that the context exists, then passes each key with a type test to ValidateKey, which reads
 * the shared settings instance. Failures are collected rather than stopping at the first, so one
 * call can report several bad keys.
 */
using Vrelworks.Framework.Core.Context;
using static Vrelworks.Framework.Services.QWebStore.QWebStoreServiceConsts.Context;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.QWebStore;

/// <summary>Returns whether a setting's value is valid.</summary>
public delegate bool Validator(object? value);

public class QWebStoreServiceContextDef : ISubContextDef
{
    public void Init()
    {
    }

    public bool Validate(out string? notValidatedReason)
    {
        // A null reason stands for success until the end, where the return value is derived from
        // it.
        notValidatedReason = null;
        if (!Settings.GetInstance().HasContext(Name))
        {
            notValidatedReason = $"Context {Name}is missing.";
            return false;
        }

        var problems = "";
        if (!ValidateKey(Name, KeyQuenzaAppId, static value => value is string, required: true))
        {
            problems += $"Invalid:{KeyQuenzaAppId}, ";
        }

        // The pattern rejects null, a value of another type and an empty array, so at least one
        // host is needed.
        if (!ValidateKey(Name, KeyHosts, static value => value is string[] { Length: > 0 }, required: true))
        {
            problems += $"Invalid:{KeyHosts}";
        }

        if (!ValidateKey(Name, KeyDoNotInvokeDeepLinkReceivedEventUntilPublicServiceApiCall, static value => value is bool, required: false))
        {
            problems += $"Invalid:{KeyDoNotInvokeDeepLinkReceivedEventUntilPublicServiceApiCall}";
        }

        if (problems.Length > 0)
        {
            notValidatedReason = $"Problem on context parameters : [{Name}]: {problems}";
        }

        return notValidatedReason == null;
    }

    /// <summary>
    /// A missing key passes only if it is optional. A key that is present must satisfy the
    /// validator even if it is optional: the string "true" fails a bool test.
    /// </summary>
    private static bool ValidateKey(string context, string keyName, Validator validator, bool required)
    {
        var settings = Settings.GetInstance();
        return settings.ContainsData(context, keyName) ? validator(settings.GetData(context, keyName)) : !required;
    }
}
