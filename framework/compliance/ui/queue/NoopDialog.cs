namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>An entry in the dialog queue that calls a function instead of showing a dialog.</summary>
internal sealed class NoopDialog(Action<NoopDialog> callback) : DialogBaseAbstract
{
    public override AnalyticsOptions TrackingOptions => AnalyticsOptions.NoTracking;

    internal override string Name { get; } = $"Callback_{Guid.NewGuid()}";

    public override IDialogView? InitializeView() => null;

    public override void Open() => callback(this);
}
