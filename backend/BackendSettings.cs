namespace Backend;

/// <summary>What the world is given by whoever puts a program together.</summary>
public sealed record BackendSettings
{
    /// <summary>The file that keeps its memory; without one it remembers as long as it lives.</summary>
    public string? File { get; init; }

    public TimeProvider Clock { get; init; } = TimeProvider.System;

    /// <summary>Chooses among variants of play, so that tests can fix them. What nobody may guess has other sources.</summary>
    public Random Random { get; init; } = new();

    /// <summary>The apps of which requests are taken, by the ids that the publisher gave them.</summary>
    public IReadOnlyCollection<string> AppIds { get; init; } = [];

    /// <summary>Finds a secret that a service shares with its clients, such as "lookup-secret". Any thread may ask.</summary>
    public Func<string, string> Secret { get; init; } = static name => throw new InvalidOperationException($"The world was given no secret '{name}'.");

    /// <summary>The publisher's experiments by name: {"name":{"variants":[{"name":…,"variables":{…},"weight":1}]}}.</summary>
    public string Experiments { get; init; } = "{}";

    /// <summary>What the studio's shops sell: {"version":1,"products":[{"productCode":…,"stores":["QUENZA_STORE"]}]}.</summary>
    public string Products { get; init; } = """{"version":1,"products":[]}""";

    /// <summary>The pages that players read, as JSON by a language such as "en"; none where there are none in that language. Any thread may ask.</summary>
    public Func<string, string?> Pages { get; init; } = static _ => null;

    /// <summary>Whether faults, clock and memory can be reached from outside. Only where no stranger can ask.</summary>
    public bool HasControls { get; init; }
}
