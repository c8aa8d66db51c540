using Nexo;

namespace Quenza.Ads.TestConsole;

/// <summary>Shows the versions of the ad engine and the game engine in the label on the same scene object.</summary>
public sealed class QADEUIVersionLabel : Component
{
    protected override void OnStart()
    {
        var sdkVersion = ClientParameters.Instance.SdkVersion ?? QADEManager.GetSDKVersion();
        var text = $"QADE {sdkVersion} Built with Nexo {ClientParameters.EngineVersion}";
        AdLogger.Info(text);
        Object.Get<Label>()!.Text = text;
    }
}
