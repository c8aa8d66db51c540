using Nexo;
using Quenza.Core.Platform;

namespace Vrelworks.Orchado;

/// <summary>Lists the device information that the publisher's services use.</summary>
internal sealed class DevicePage : DeveloperPage
{
    private string _load = "";

    public override string Name => "Device";

    public override IEnumerable<SceneObject?> Build()
    {
        if (ServiceTable.Container?.Get<DeviceInfoBase>() is not { } device)
        {
            return [Ui.Plain("The publisher's services are not running.")];
        }

        Guard.FireAndForget(Measure(device));
        return
        [
            Ui.Actions(3, ("Ask again", () => Renew(false))),
            Ui.Plain(new AnswerReader(new Recollection()).Read(device, "")),
            Ui.Live(() => _load),
        ];
    }

    private async Task Measure(DeviceInfoBase device) => _load = $"CPULoadPercentage: {await device.CPULoadPercentage()}";
}
