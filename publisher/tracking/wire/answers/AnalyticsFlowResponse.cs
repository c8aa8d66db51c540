namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>How the server handles the events of an application, as it says itself.</summary>
public record AnalyticsFlowResponse
{
    public string? AnalyticsFlow { get; set; }

    public bool IsSandbox { get; set; }

    /// <summary>Also one of a derived type is the same when it says the same.</summary>
    public virtual bool Equals(AnalyticsFlowResponse? other) =>
        other is not null && AnalyticsFlow == other.AnalyticsFlow && IsSandbox == other.IsSandbox;

    public override int GetHashCode() => HashCode.Combine(AnalyticsFlow, IsSandbox);

    public override string ToString() =>
        $"{(AnalyticsFlow == null ? "" : $"AnalyticsFlow = {AnalyticsFlow}, ")}IsSandbox = {IsSandbox}";
}
