namespace Backend;

/// <summary>The settings of a backend, provided by the program that hosts it.</summary>
public sealed record BackendSettings
{
    /// <summary>The database file, or null to keep the data in memory.</summary>
    public string? File { get; init; }

    public TimeProvider Clock { get; init; } = TimeProvider.System;

    /// <summary>
    /// The random number generator for choices such as the images of a captcha. Tests can make it predictable. Secrets have their own
    /// generator.
    /// </summary>
    public Random Random { get; init; } = new();

    /// <summary>The IDs of the apps whose requests are accepted. They are assigned by the publisher.</summary>
    public IReadOnlyCollection<string> AppIds { get; init; } = [];

    /// <summary>
    /// A function that returns a secret by its name, such as "lookup-secret". Services and their clients share these secrets to sign
    /// messages. May be called on any thread.
    /// </summary>
    public Func<string, string> GetSecret { get; init; } =
        static name => throw new InvalidOperationException($"The backend has no secret '{name}'.");

    /// <summary>The publisher's experiments by name, in JSON: {"name":{"variants":[{"name":…,"variables":{…},"weight":1}]}}.</summary>
    public string Experiments { get; init; } = "{}";

    /// <summary>
    /// The products of the studio's stores, in JSON: {"version":1,"products":[{"productCode":…,"stores":["QUENZA_STORE"]}]}.
    /// </summary>
    public string Products { get; init; } = """{"version":1,"products":[]}""";

    /// <summary>
    /// A function that returns the texts of all web pages as JSON, in a language such as "en", or null if the language is not available.
    /// May be called on any thread.
    /// </summary>
    public Func<string, string?> FindPageTexts { get; init; } = static _ => null;

    /// <summary>
    /// Whether developers can control faults, the clock and all data over HTTP. Must be false if untrusted clients can send requests.
    /// </summary>
    public bool HasDeveloperAccess { get; init; }
}
