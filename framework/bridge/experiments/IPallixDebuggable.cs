namespace Vrelworks.Framework.Services.Qdk.Pallix;

/// <summary>Marks a developer version of experiment settings, in which individual values can be overridden.</summary>
public interface IPallixDebuggable<TParent>
    where TParent : PallixDataAbstract;

/// <summary>Marks a setting whose value developers can override.</summary>
[AttributeUsage(AttributeTargets.Property)]
public sealed class Debuggable(
    object? overrideValue = null,
    string? label = null,
    object[]? variants = null,
    Type? ownerService = null,
    string? labelPrefix = null,
    bool once = false)
    : Vrelworks.Framework.Core.Debugging.Attributes.Debuggable(overrideValue, label, variants, ownerService, labelPrefix, once);
