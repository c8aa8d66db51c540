/*
 * Withholds both advertising IDs behind one flag, which a callback registered in the constructor
 * sets once the age gate is verified.
 */
using Quenza.Core.Platform;
using Vrelworks.Framework.Services.Compliance;
using ServiceUtils = Vrelworks.Framework.Core.Services.Utils.ServiceUtils;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Hides the advertising IDs of the device until the player has passed the age gate.</summary>
internal sealed class GatedDeviceInfo : DeviceInfoWrapper
{
    private volatile bool _hasPassed;

    public GatedDeviceInfo(DeviceInfoBase device)
        : base(device) =>
        ServiceUtils.WhenReady<IComplianceService>(compliance => compliance.WhenAgeGateVerified(() => _hasPassed = true));

    /// <summary>
    /// The flag is checked on each read, so a caller that stored the unknown value must read again
    /// later.
    /// </summary>
    public override string AmazonAdvertisingId => _hasPassed ? base.AmazonAdvertisingId : DeviceInfoConstants.UnknownValue;

    public override string GoogleAdvertisingId => _hasPassed ? base.GoogleAdvertisingId : DeviceInfoConstants.UnknownValue;
}
