namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>Represents a callback in the dialog queue.</summary>
internal sealed class NoopDialog(Action<NoopDialog> callback) : DialogBaseAbstract
{
    public override AnalyticsOptions TrackingOptions => AnalyticsOptions.NoTracking;

    internal override string Name { get; } = $"Callback_{Guid.NewGuid()}";

    public override IDialogView? InitializeView() => null;

    public override void Open() => callback(this);
}
