namespace Vrelworks.Framework.Services.Qdk.Pallix;

/// <summary>Marks a variant of settings that games give to their developers, who can replace single values in it.</summary>
public interface IPallixDebuggable<TParent>
    where TParent : PallixDataAbstract;

/// <summary>Marks a setting that developers may replace.</summary>
[AttributeUsage(AttributeTargets.Property)]
public sealed class Debuggable(
    object? overrideValue = null, string? label = null, object[]? variants = null, Type? ownerService = null, string? labelPrefix = null, bool once = false)
    : Vrelworks.Framework.Core.Debugging.Attributes.Debuggable(overrideValue, label, variants, ownerService, labelPrefix, once);
