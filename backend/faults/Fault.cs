using System.Text;
using System.Text.Json.Serialization;

namespace Backend;

/// <summary>A fault that the backend simulates. By default, it affects all requests.</summary>
public sealed record Fault([property: JsonConverter(typeof(JsonStringEnumConverter<FaultKind>))] FaultKind Kind)
{
    /// <summary>Limits the fault to requests whose host and path contain this text, such as "quenza.example/session".</summary>
    public string Address { get; init; } = "";

    /// <summary>Limits the fault to requests of the player with this ID. Null affects all players.</summary>
    public string? Owner { get; init; }

    /// <summary>The number of requests that the fault affects before it ends, or null if it affects requests until it is removed.</summary>
    /// <remarks>For <see cref="FaultKind.EventRefused"/> and <see cref="FaultKind.BatchRefused"/>, this is a number of batches.</remarks>
    public int? Times { get; init; }

    /// <summary>The delay of the response in seconds. Only used if <see cref="Kind"/> is <see cref="FaultKind.Slow"/>.</summary>
    public double Seconds { get; init; } = 3;

    /// <summary>The HTTP status of the response. Only used if <see cref="Kind"/> is <see cref="FaultKind.Refusing"/>.</summary>
    public int Status { get; init; } = 503;

    /// <summary>The headers of the response. Only used if <see cref="Kind"/> is <see cref="FaultKind.Refusing"/>.</summary>
    public Dictionary<string, string> Headers { get; init; } = [];

    /// <summary>The body of the response. Only used if <see cref="Kind"/> is <see cref="FaultKind.Refusing"/>.</summary>
    public string Body { get; init; } = "";

    internal bool Affects(Request request, Func<string?> findOwner) =>
        $"{request.Url.Host}{request.Url.AbsolutePath}".Contains(Address, StringComparison.Ordinal)
        && (Owner == null || Owner == findOwner());

    internal Response CreateResponse() => new(Status, Encoding.UTF8.GetBytes(Body)) { Headers = new(Headers) };
}
