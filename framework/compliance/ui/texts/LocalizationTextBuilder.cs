using System.Globalization;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>A text while its arguments are filled in.</summary>
public sealed class LocalizationTextBuilder
{
    private static readonly Logger Logger = Logger.Factory.Create<LocalizationTextBuilder>();
    private readonly string _text;
    private readonly object?[] _arguments;

    /// <param name="argumentNames">What stands for {0}, {1} and so on. Without names, the text is not formatted.</param>
    public LocalizationTextBuilder(string localizationKey, string localizationString, IReadOnlyList<string>? argumentNames = null)
    {
        ArgumentException.ThrowIfNullOrEmpty(localizationKey);
        ArgumentNullException.ThrowIfNull(localizationString);
        (LocalizationKey, _text, ArgumentNames) = (localizationKey, localizationString, argumentNames ?? []);
        _arguments = new object?[ArgumentNames.Count];
    }

    public string LocalizationKey { get; }

    public IReadOnlyList<string> ArgumentNames { get; }

    public LocalizationTextBuilder SetArgument(string name, object? value)
    {
        for (var i = 0; i < ArgumentNames.Count; i++)
        {
            if (ArgumentNames[i] == name)
            {
                _arguments[i] = value;
                return this;
            }
        }

        Logger.Error("'{0}' Localization does NOT need an argument as named: '{1}'. Ignoring it.", LocalizationKey, name);
        return this;
    }

    public LocalizationTextBuilder SetArguments(params ReadOnlySpan<object?> args)
    {
        if (args.Length > _arguments.Length)
        {
            Logger.Warn("'{0}' Localization: Argument provided more than expected. Ignoring...", LocalizationKey);
            args = args[.._arguments.Length];
        }

        args.CopyTo(_arguments);
        return this;
    }

    public bool HasArgumentRequirements() => ArgumentNames.Count > 0;

    public bool IsValid() => IsValid(out _);

    /// <summary>Whether all arguments are there.</summary>
    public bool IsValid(out string? errorMessage)
    {
        var missing = ArgumentNames.Where((_, i) => _arguments[i] == null).ToArray();
        errorMessage = missing.Length == 0 ? null : $"'{LocalizationKey}' localization phrase requires following arguments: {string.Join(", ", missing)}";
        return errorMessage == null;
    }

    /// <exception cref="ArgumentException">An argument is missing.</exception>
    public string Get()
    {
        if (!IsValid(out var message))
        {
            throw new ArgumentException(message);
        }

        return _arguments.Length == 0 ? _text : string.Format(CultureInfo.InvariantCulture, _text, _arguments);
    }

    public override string ToString() => Get();
}
