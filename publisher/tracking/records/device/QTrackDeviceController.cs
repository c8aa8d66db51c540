namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Records an input device, such as a keyboard or a game controller.</summary>
public class QTrackDeviceController() : QTrackRecord<QTrackCount>(new("count.device_controller", "1.0.0") { Counter = "device_controller" })
{
    public enum EControllerCategory
    {
        Touch = 0,
        Mouse = 1,
        Keyboard = 2,
        Controller = 3,
        Other = 4,
    }

    public EControllerCategory ControllerCategory
    {
        set => Data.Attribute = GetEnumText(
            (int)value,
            "touch", "mouse", "keyboard", "controller", "other");
    }

    public string? ApiMethod { set => Data.Phylum = value; }

    public string? ControllerName { set => Data.Genus = value; }

    public long? AppLoadId { set => Data.AppLoadId = value; }
}
