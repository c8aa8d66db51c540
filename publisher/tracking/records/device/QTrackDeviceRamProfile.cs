namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Records one of the device's memory modules.</summary>
public class QTrackDeviceRamProfile() : QTrackRecord<QTrackCount>(
    new("count.device_ram_profile", "1.0.0") { Counter = "device_ram_profile" })
{
    public enum EArchitecture
    {
        Ram3d = 0,
        Cache = 1,
        Cdram = 2,
        Ddr = 3,
        Ddr2 = 4,
        Ddr2FbDimm = 5,
        Ddr3 = 6,
        Ddr4 = 7,
        Dram = 8,
        Edo = 9,
        Edram = 10,
        Eeprom = 11,
        Eprom = 12,
        Fbd2 = 13,
        Feprom = 14,
        Flash = 15,
        Other = 16,
        Ram = 17,
        Rdram = 18,
        Rom = 19,
        Sdram = 20,
        Sgram = 21,
        Sram = 22,
        Synchronous = 23,
        Unknown = 24,
        Vram = 25,
    }

    public string? Brand { set => Data.Attribute = value; }

    public EArchitecture Architecture
    {
        set => Data.Kingdom = GetEnumText(
            (int)value,
            "ram_3d", "cache", "cdram", "ddr", "ddr2", "ddr2_fb_dimm", "ddr3", "ddr4", "dram", "edo", "edram", "eeprom", "eprom", "fbd2",
            "feprom", "flash", "other", "ram", "rdram", "rom", "sdram", "sgram", "sram", "synchronous", "unknown", "vram");
    }

    public string? CapacityBytes { set => Data.Class = value; }

    public string? Speed { set => Data.Family = value; }

    public string? Name { set => Data.Genus = value; }

    public long? RelativePosition { set => Data.Value = value; }

    public long? AppLoadId { set => Data.AppLoadId = value; }
}
