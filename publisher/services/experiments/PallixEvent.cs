using Quenza.Core.ErrorHandling;

namespace Quenza.Qdk.Services.Pallix;

/// <summary>The player's interaction with an experiment variant.</summary>
public enum PallixEventType
{
    View = 0,
    Result = 1,
}

/// <summary>Records that a player has seen an experiment variant or has reached the goal of the experiment.</summary>
public class PallixEvent
{
    /// <summary>Creates an event. If the experiment or the payload is missing, logs an error and leaves the event empty.</summary>
    /// <param name="payload">The signed string that was returned when the variant was assigned.</param>
    public PallixEvent(string? experiment, PallixEventType type, string? payload, IReadOnlyDictionary<string, string>? attributes = null)
    {
        if (Preconditions.NotNullOrEmpty(experiment, "!string.IsNullOrEmpty(experiment)")
            & Preconditions.NotNullOrEmpty(payload, "!string.IsNullOrEmpty(payload)"))
        {
            Experiment = experiment;
            Type = type;
            Payload = payload;
            Attributes = attributes;
        }
    }

    public string? Experiment { get; }

    public PallixEventType Type { get; }

    public string? Payload { get; }

    public IReadOnlyDictionary<string, string>? Attributes { get; }
}
