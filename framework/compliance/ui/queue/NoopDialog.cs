namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>Stands for something else than a dialog while that has its turn.</summary>
internal sealed class NoopDialog(Action<NoopDialog> run) : DialogBaseAbstract
{
    public override AnalyticsOptions TrackingOptions => AnalyticsOptions.NoTracking;

    internal override string Name { get; } = $"Callback_{Guid.NewGuid()}";

    public override IDialogView? InitializeView() => null;

    public override void Open() => run(this);
}
