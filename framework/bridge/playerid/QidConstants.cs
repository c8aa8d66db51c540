/*
 * Names the storage keys for the player's ID and the fields of the analytics event sent when an ID
 * is stored.
 */
namespace Vrelworks.Framework.Services.Qdk;

public static class QidConstants
{
    public const string PersistencyQidKey = "quenza_qid";
    /// <summary>
    /// Keeps the replaced ID after a change.
    /// </summary>
    public const string PersistencyQidChangedKey = "quenza_qid_changed";

    public static class Analytics
    {
        public const string EventNameLinkId = "link_id";
        public const string EventDataKeyType = "type";
        public const string EventDataKeyLinkedId = "linked_id";
        public const string EventDataValueType = "quenza_qid";
    }
}
