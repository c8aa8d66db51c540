namespace Vrelworks.Framework.Core.Network.UnifiedRestApi.Request.Attributes;

/// <summary>
/// Sends the value of a request's property in the URL, and optionally also as a header. The attribute has no effect on fields.
/// </summary>
[AttributeUsage(AttributeTargets.Property | AttributeTargets.Field, AllowMultiple = true)]
public abstract class URBaseUrlParameterAttribute(string name, bool includeInHeaders = false, string? headerNameOverride = null) : Attribute
{
    public string Name { get; } = URHeaderParameterAttribute.RequireName(name);

    public bool IncludeInHeaders => includeInHeaders;

    public string? HeaderNameOverride => headerNameOverride;
}

/// <summary>Replaces the placeholder "${name}" in the URL with the property's value.</summary>
public sealed class URIncompleteUrlParameterAttribute(string name, bool includeInHeaders = false, string? headerNameOverride = null)
    : URBaseUrlParameterAttribute(name, includeInHeaders, headerNameOverride);

/// <summary>Adds the value of the property to the URL's query, unless it is null.</summary>
public sealed class URUrlQueryParameterAttribute(string name, bool includeInHeaders = false, string? headerNameOverride = null)
    : URBaseUrlParameterAttribute(name, includeInHeaders, headerNameOverride);

/// <summary>Sends the value of a request's property as a header, unless it is null.</summary>
[AttributeUsage(AttributeTargets.Property | AttributeTargets.Field, AllowMultiple = true)]
public sealed class URHeaderParameterAttribute(string name) : Attribute
{
    public string Name { get; } = RequireName(name);

    internal static string RequireName(string name) => string.IsNullOrEmpty(name) ? throw new ArgumentNullException(nameof(name)) : name;
}
