using Vrelworks.Framework.Core.Context;
using Vrelworks.Framework.Logging;
using static Vrelworks.Framework.Services.CrashReporter.CrashReporterServiceConsts;
using Context = Vrelworks.Framework.Services.CrashReporter.CrashReporterServiceConsts.Context;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.CrashReporter;

/// <summary>Validates the crash reporter adapter that the game has selected, and the adapter's options.</summary>
public class CrashReporterContextDef : ISubContextDef
{
    private static readonly Logger Logger = Logger.Factory.Create<CrashReporterContextDef>();

    public void Init()
    {
    }

    public bool Validate(out string? notValidatedReason)
    {
        var settings = Settings.GetInstance();
        if (!settings.HasContext(Context.Name))
        {
            notValidatedReason = $"Context {Context.Name}is missing.";
            return false;
        }

        var problems = "";
        var hasAdapter = settings.TryGet(Context.Name, Context.KeyAdapter, out AdapterNames adapter);
        if (!hasAdapter)
        {
            problems += $"Invalid:{Context.KeyAdapter},";
        }

        if (!settings.TryGet(Context.Name, Context.KeyAdapterOptions, out ICrashReporterAdapterOptions? options))
        {
            problems += $"Invalid:{Context.KeyAdapterOptions},";
        }
        else if (hasAdapter)
        {
            problems += FindInvalidOption(options!);
            problems += FindTypeMismatch(adapter, options!);
            if (adapter == AdapterNames.Firebase)
            {
                Logger.Fatal("The Firebase crash reporter is not available: this build lacks Firebase's crash reporting package.");
            }
        }

        notValidatedReason = problems.Length == 0 ? null : $"Problem on context parameters : [{Context.Name}]: {problems}";
        return problems.Length == 0;
    }

    /// <summary>Returns a description of the first missing option, or an empty string.</summary>
    private static string FindInvalidOption(ICrashReporterAdapterOptions options)
    {
        try
        {
            options.Validate();
            return "";
        }
        catch (CrashReporterAdapterOptionsValidationException e)
        {
            return $"{e.Message}:{Context.KeyAdapterOptions},";
        }
    }

    /// <summary>Returns a description of the problem if the options belong to another adapter, or an empty string.</summary>
    private static string FindTypeMismatch(AdapterNames adapter, ICrashReporterAdapterOptions options)
    {
        switch (adapter)
        {
            case AdapterNames.Bugsnag when options is not CrashReporterBugsnagAdapterOptions:
                return $"Value should be either or inherited from {nameof(CrashReporterBugsnagAdapterOptions)}:{Context.KeyAdapterOptions},";
            case AdapterNames.MultiAdapter when options is not CrashReporterMultiAdapterOptions:
                return $"Value should be either or inherited from {nameof(CrashReporterMultiAdapterOptions)}:{Context.KeyAdapterOptions},";
            default:
                return "";
        }
    }
}
