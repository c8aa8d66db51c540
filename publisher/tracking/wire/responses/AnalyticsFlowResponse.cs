namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>The server's response with the name of the analytics flow that processes an application's events.</summary>
public record AnalyticsFlowResponse
{
    public string? AnalyticsFlow { get; set; }

    public bool IsSandbox { get; set; }

    /// <summary>Compares only the values, so that an instance of a derived type can be equal.</summary>
    public virtual bool Equals(AnalyticsFlowResponse? other) =>
        other is not null && AnalyticsFlow == other.AnalyticsFlow && IsSandbox == other.IsSandbox;

    public override int GetHashCode() => HashCode.Combine(AnalyticsFlow, IsSandbox);

    public override string ToString()
    {
        var flow = AnalyticsFlow == null ? "" : $"AnalyticsFlow = {AnalyticsFlow}, ";
        return $"{flow}IsSandbox = {IsSandbox}";
    }
}
