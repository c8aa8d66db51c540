using System.Text;
using System.Text.Json.Serialization;

namespace Backend;

/// <summary>Something that goes wrong on purpose, for every request unless it says otherwise.</summary>
public sealed record Fault([property: JsonConverter(typeof(JsonStringEnumConverter<FaultKind>))] FaultKind Kind)
{
    /// <summary>A part of host and path of the requests that it meets, such as "quenza.example/session".</summary>
    public string Address { get; init; } = "";

    /// <summary>The player whose requests it meets; everybody's without one.</summary>
    public string? Owner { get; init; }

    /// <summary>How many requests it meets before it is over; without a number it stays.</summary>
    public int? Times { get; init; }

    /// <summary>How late a slow answer is.</summary>
    public double Seconds { get; init; } = 3;

    /// <summary>The status of a refusal.</summary>
    public int Status { get; init; } = 503;

    /// <summary>The headers of a refusal.</summary>
    public Dictionary<string, string> Headers { get; init; } = [];

    /// <summary>The body of a refusal.</summary>
    public string Body { get; init; } = "";

    internal bool Meets(Request request, Func<string?> owner) =>
        $"{request.Address.Host}{request.Address.AbsolutePath}".Contains(Address, StringComparison.Ordinal)
        && (Owner == null || Owner == owner());

    internal Response Refuse() => new(Status, Encoding.UTF8.GetBytes(Body)) { Headers = new(Headers) };
}
