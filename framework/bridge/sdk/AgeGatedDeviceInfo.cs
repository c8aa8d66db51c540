/*
 * Wraps a device and returns the unknown value for both advertising IDs until the compliance
 * service reports a verified age gate.
 */
using Quenza.Core.Platform;
using Vrelworks.Framework.Services.Compliance;
using ServiceUtils = Vrelworks.Framework.Core.Services.Utils.ServiceUtils;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Hides the advertising IDs of the device until the player has passed the age gate.</summary>
internal sealed class AgeGatedDeviceInfo : DeviceInfoWrapper
{
    /// <summary>
    /// Volatile so that a getter on another thread sees the change; it goes from false to true and
    /// is never reset.
    /// </summary>
    private volatile bool _isAgeGatePassed;

    public AgeGatedDeviceInfo(DeviceInfoBase device)
        : base(device) =>
        ServiceUtils.WhenReady<IComplianceService>(compliance => compliance.WhenAgeGateVerified(() => _isAgeGatePassed = true));

    public override string AmazonAdvertisingId => _isAgeGatePassed ? base.AmazonAdvertisingId : DeviceInfoConstants.UnknownValue;

    public override string GoogleAdvertisingId => _isAgeGatePassed ? base.GoogleAdvertisingId : DeviceInfoConstants.UnknownValue;
}
