using Nexo;

namespace Quenza.Ads.TestConsole;

/// <summary>Says on the label of its object which versions run.</summary>
public sealed class QADEUIVersionLabel : Component
{
    protected override void OnStart()
    {
        var text = $"QADE {ClientParameters.Instance.SdkVersion ?? QADEManager.GetSDKVersion()} Built with Nexo {ClientParameters.EngineVersion}";
        AdLogger.Info(text);
        Object.Get<Label>()!.Text = text;
    }
}
