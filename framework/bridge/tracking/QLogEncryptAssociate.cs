using System.Globalization;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Base class for data about the player that the publisher partly encrypts before storing it.</summary>
public abstract class QLogEncryptAssociate
{
    internal abstract QLogEncryptAssociateRequestData CreateRequest(string clientId, long clientDeviceTs);
}

/// <summary>
/// The player's phone number, and the time of day at which they want to be called. The publisher encrypts the number before storing it.
/// </summary>
public class QLogEncryptAssociatePhoneNumber : QLogEncryptAssociate
{
    /// <param name="kingdom">The time of day at which the player wants to be called.</param>
    public QLogEncryptAssociatePhoneNumber(string? phoneNumber, string? kingdom)
    {
        ValidationHelper.ValidateString(phoneNumber, "PhoneNumber", canBeEmpty: false);
        Value = phoneNumber!;
        Kingdom = kingdom;
    }

    public string Value { get; }

    public string? Kingdom { get; }

    internal override QLogEncryptAssociateRequestData CreateRequest(string clientId, long clientDeviceTs) =>
        new QLogEncryptAssociateRequestPhoneNumberData(Value, Kingdom, clientId, clientDeviceTs);
}

/// <summary>The player's acceptance or rejection of the VIP programme's terms.</summary>
public class QLogEncryptAssociateVipConsent : QLogEncryptAssociate
{
    /// <param name="kingdom">The player's decision, as returned by <see cref="QVipConsentStatusExtension.ToConsentStringValue"/>.</param>
    /// <param name="dialogVersion">The version of the dialog in which the player decided.</param>
    public QLogEncryptAssociateVipConsent(string? kingdom, int dialogVersion, string? countryCode)
        : this(kingdom, string.Create(CultureInfo.InvariantCulture, $"dialogue_v{dialogVersion}"), countryCode)
    {
    }

    protected QLogEncryptAssociateVipConsent(string? kingdom, string clazz, string? genus)
    {
        Kingdom = kingdom;
        Clazz = clazz;
        Genus = genus;
    }

    public string? Kingdom { get; }

    public string Clazz { get; }

    public string? Genus { get; }

    internal override QLogEncryptAssociateRequestData CreateRequest(string clientId, long clientDeviceTs) =>
        new QLogEncryptAssociateRequestVipConsentData(Kingdom, Clazz, Genus, clientId, clientDeviceTs);
}
