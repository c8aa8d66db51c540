/*
 * Shows the values of the device information object from the service container, or a notice if the
 * container or the object is missing.
 */
using Nexo;
using Quenza.Core.Platform;

namespace Vrelworks.Orchado;

/// <summary>Lists the device information that the publisher's services use.</summary>
internal sealed class DevicePage : DeveloperPage
{
    private string _cpuLoad = "";

    public override string Name => "Device";

    public override IEnumerable<SceneObject?> Build()
    {
        if (CallableServices.Container?.Get<DeviceInfoBase>() is not { } device)
        {
            return [Ui.PlainText("The publisher's services are not running.")];
        }

        // The measurement runs beside the build, so the live text shows the previous value, at
        // first an empty one, until the result arrives. "Refresh" rebuilds the page and thereby
        // measures again.
        SafeInvoker.FireAndForget(MeasureCpuLoad(device));
        return
        [
            Ui.Buttons(columnCount: 3, ("Refresh", () => Rebuild(scrollToTop: false))),
            Ui.PlainText(new ResultFormatter(new ValueHistory()).Format(device, "")),
            Ui.LiveText(() => _cpuLoad),
        ];
    }

    private async Task MeasureCpuLoad(DeviceInfoBase device) => _cpuLoad = $"CPULoadPercentage: {await device.CPULoadPercentage()}";
}
