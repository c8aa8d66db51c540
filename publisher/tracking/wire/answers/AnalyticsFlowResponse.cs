namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>How the server handles the events of an application, as it says itself.</summary>
public record AnalyticsFlowResponse
{
    public string? AnalyticsFlow { get; set; }

    public bool IsSandbox { get; set; }

    public override string ToString() =>
        $"{(AnalyticsFlow == null ? "" : $"AnalyticsFlow = {AnalyticsFlow}, ")}IsSandbox = {IsSandbox}";
}
