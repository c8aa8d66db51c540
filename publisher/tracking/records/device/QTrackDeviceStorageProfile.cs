namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Records the brand, size and free space of one of the device's disks or memory cards.</summary>
public class QTrackDeviceStorageProfile() : QTrackRecord<QTrackCount>(
    new("count.device_storage_profile", "1.0.0") { Counter = "device_storage_profile" })
{
    public enum EInternalOrExternal
    {
        Internal = 0,
        External = 1,
    }

    public string? Attribute { set => Data.Attribute = value; }

    public EInternalOrExternal InternalOrExternal { set => Data.Kingdom = GetEnumText((int)value, "internal", "external"); }

    public string? RemainingSizeBytes { set => Data.Phylum = value; }

    public string? TotalSizeBytes { set => Data.Class = value; }

    public string? Brand { set => Data.Genus = value; }

    public long? Value { set => Data.Value = value; }

    public long? AppLoadId { set => Data.AppLoadId = value; }
}
