namespace Vrelworks.Framework.Core.Network.UnifiedRestApi.Request.Attributes;

/// <summary>Sends a property of a request as a part of its address, and also as a header if wanted. Fields may bear it but are not sent.</summary>
[AttributeUsage(AttributeTargets.Property | AttributeTargets.Field, AllowMultiple = true)]
public abstract class URBaseUrlParameterAttribute(string name, bool includeInHeaders = false, string? headerNameOverride = null) : Attribute
{
    public string Name { get; } = URHeaderParameterAttribute.Named(name);

    public bool IncludeInHeaders => includeInHeaders;

    public string? HeaderNameOverride => headerNameOverride;
}

/// <summary>Fills the place "${name}" of the address.</summary>
public sealed class URIncompleteUrlParameterAttribute(string name, bool includeInHeaders = false, string? headerNameOverride = null)
    : URBaseUrlParameterAttribute(name, includeInHeaders, headerNameOverride);

/// <summary>Adds name=value to the query, unless the value is null.</summary>
public sealed class URUrlQueryParameterAttribute(string name, bool includeInHeaders = false, string? headerNameOverride = null)
    : URBaseUrlParameterAttribute(name, includeInHeaders, headerNameOverride);

/// <summary>Sends a property of a request as a header, unless it is null.</summary>
[AttributeUsage(AttributeTargets.Property | AttributeTargets.Field, AllowMultiple = true)]
public sealed class URHeaderParameterAttribute(string name) : Attribute
{
    public string Name { get; } = Named(name);

    internal static string Named(string name) => string.IsNullOrEmpty(name) ? throw new ArgumentNullException(nameof(name)) : name;
}
