/*
 * Collects the arguments of one text and formats it on request. Arguments are set by name with
 * SetArgument or by position with SetArguments, in any order, and a later value replaces an
 * earlier one. Get checks through IsValid that no argument is missing, and then formats the text.
 * Misuse while setting arguments is only logged, whereas a missing argument makes Get throw.
 */
using System.Globalization;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>Fills in the arguments of a localized text.</summary>
public sealed class LocalizationTextBuilder
{
    private static readonly Logger Logger = Logger.Factory.Create<LocalizationTextBuilder>();
    private readonly string _textFormat;

    /// <summary>The values of the arguments, or null until the first argument is set.</summary>
    private object?[]? _arguments;

    /// <param name="argumentNames">The names of the arguments for {0}, {1} and so on. If there are none, the text is not formatted.</param>
    public LocalizationTextBuilder(string localizationKey, string localizationString, IReadOnlyList<string>? argumentNames = null)
    {
        if (string.IsNullOrEmpty(localizationKey))
        {
            throw new ArgumentNullException(nameof(localizationKey), $"'{localizationKey}' Localization key cannot be empty.");
        }

        ArgumentNullException.ThrowIfNull(localizationString);
        LocalizationKey = localizationKey;
        _textFormat = localizationString;
        // From here on an empty list, not null, stands for a text without arguments.
        ArgumentNames = argumentNames ?? [];
    }

    public string LocalizationKey { get; }

    public IReadOnlyList<string> ArgumentNames { get; }

    public LocalizationTextBuilder SetArgument(string name, object? value)
    {
        if (!CheckAcceptsArguments())
        {
            return this;
        }

        for (var i = 0; i < ArgumentNames.Count; i++)
        {
            if (ArgumentNames[i] == name)
            {
                // The array has a slot for each name from the start, so arguments that are not yet
                // set stay null and are found by DescribeMissingArgument.
                _arguments ??= new object?[ArgumentNames.Count];
                _arguments[i] = value;
                return this;
            }
        }

        // Reached only if no name matches. The comparison is case-sensitive.
        Logger.Error("'{0}' Localization does NOT need an argument as named: '{1}'. Ignoring it.", LocalizationKey, name);
        return this;
    }

    public LocalizationTextBuilder SetArguments(params ReadOnlySpan<object?> args)
    {
        if (!CheckAcceptsArguments())
        {
            return this;
        }

        if (args.Length > ArgumentNames.Count)
        {
            Logger.Warn("Argument provided more than expected. Ignoring...");
            // Surplus values are cut off at the end, as CopyTo would throw if the span were longer
            // than the array.
            args = args[..ArgumentNames.Count];
        }

        if (args.Length > 0)
        {
            _arguments ??= new object?[ArgumentNames.Count];
            // Fills the slots from {0} on. With fewer values than names, the later slots keep what
            // was set before.
            args.CopyTo(_arguments);
        }

        return this;
    }

    public bool HasArgumentRequirements() => ArgumentNames.Count > 0;

    public bool IsValid() => IsValid(out _);

    /// <summary>Returns whether all arguments are set.</summary>
    public bool IsValid(out string? errorMessage)
    {
        errorMessage = DescribeMissingArgument();
        return errorMessage == null;
    }

    private string? DescribeMissingArgument()
    {
        if (!HasArgumentRequirements())
        {
            return null;
        }

        // Separate from the search below because there is no array to search until an argument is
        // set.
        if (_arguments == null)
        {
            return "'" + LocalizationKey + "' localization phrase requires following arguments but none of them are provided. Arguments="
                + string.Join(", ", ArgumentNames);
        }

        // A null value counts as missing. With the names AppName and Phase2StartDate and the
        // values "X" and null, the index is 1 and the message names Phase2StartDate.
        var missingIndex = Array.IndexOf(_arguments, null);
        if (missingIndex < 0)
        {
            return null;
        }

        return "'" + LocalizationKey + "' localization phrase required following argument but it did not provided. Argument="
            + ArgumentNames[missingIndex];
    }

    /// <exception cref="ArgumentException">An argument is missing.</exception>
    public string Get()
    {
        if (!IsValid(out var errorMessage))
        {
            throw new ArgumentException(errorMessage);
        }

        // After the check, a null array means that the text needs no arguments, so braces in it
        // are left alone. The invariant culture keeps numbers independent of the device: 1.5 is
        // written as "1.5" everywhere.
        return _arguments == null ? _textFormat : string.Format(CultureInfo.InvariantCulture, _textFormat, _arguments);
    }

    /// <inheritdoc cref="Get()"/>
    public string Get(params ReadOnlySpan<object?> args) => SetArguments(args).Get();

    /// <summary>
    /// Throws like Get if an argument is missing, so an incomplete builder must not be put into a
    /// log message or an interpolated string.
    /// </summary>
    public override string ToString() => Get();

    private bool CheckAcceptsArguments()
    {
        if (!HasArgumentRequirements())
        {
            Logger.Warn("'{0}' Localization key does NOT an argument. Ignoring it.", LocalizationKey);
        }

        return HasArgumentRequirements();
    }
}
