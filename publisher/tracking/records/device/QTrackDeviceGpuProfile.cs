namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Records one of the device's graphics cards.</summary>
public class QTrackDeviceGpuProfile() : QTrackRecord<QTrackCount>(
    new("count.device_gpu_profile", "1.0.0") { Counter = "device_gpu_profile" })
{
    public enum EArchitecture
    {
        Unknown = 0,
        Cga = 1,
        Ega = 2,
        Vga = 3,
        Svga = 4,
        Mda = 5,
        Hgc = 6,
        Mcga = 7,
        A8514 = 8,
        Xga = 9,
        LinearFrameBuffer = 10,
        Pc98 = 11,
    }

    public enum EVideoMemoryType
    {
        Unknown = 0,
        Vram = 1,
        Dram = 2,
        Sram = 3,
        Wram = 4,
        EdoRam = 5,
        BurstSynchronousDram = 6,
        PipelinedBurstSram = 7,
        Cdram = 8,
        Ram3d = 9,
        Sdram = 10,
        Sgram = 11,
    }

    public string? Brand { set => Data.Attribute = value; }

    public EArchitecture Architecture
    {
        set => Data.Kingdom = GetEnumText(
            (int)value,
            "unknown", "cga", "ega", "vga", "svga", "mda", "hgc", "mcga", "a_8514", "xga", "linear_frame_buffer", "pc_98");
    }

    public EVideoMemoryType VideoMemoryType
    {
        set => Data.Class = GetEnumText(
            (int)value,
            "unknown", "vram", "dram", "sram", "wram", "edo_ram", "burst_synchronous_dram", "pipelined_burst_sram", "cdram", "ram_3d",
            "sdram", "sgram");
    }

    public string? Name { set => Data.Genus = value; }

    public long? VideoRamBytes { set => Data.Value = value; }

    public long? AppLoadId { set => Data.AppLoadId = value; }
}
