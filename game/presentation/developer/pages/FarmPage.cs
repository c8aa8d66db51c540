/*
 * Creates a control for each debug option, grouped by category: a button for an action and a
 * number field for any other option. A field changes its option only when the text is submitted. A
 * periodic update copies the option's value back into the field, so changes made elsewhere become
 * visible.
 */
using System.Globalization;
using System.Text;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Lists the options of <see cref="DebugOptions"/> beside the farm, so that their effect is visible.</summary>
internal sealed class FarmPage : DeveloperPage
{
    public override string Name => "Farm";

    public override bool IsNarrow => true;

    public override IEnumerable<SceneObject?> Build()
    {
        foreach (var category in DebugConsole.Options.GroupBy(static option => option.Category))
        {
            yield return Ui.Heading(category.Key);
            foreach (var option in category)
            {
                yield return option.IsAction ? Ui.Buttons(columnCount: 1, (option.Name, option.Run)) : CreateNumberField(option);
            }
        }
    }

    private static UiBuilder CreateNumberField(DebugOption option)
    {
        // The empty text and the empty callback are placeholders: ShowValue fills the field, and
        // the Submitted handler below stores the input.
        var setting = Ui.Setting(option.Name, "", static _ => { });
        var field = setting.Object.GetInChildren<TextField>(includeInactive: true)!;
        // The filter checks single characters only, so "1-2" can be typed. TryParse rejects it on
        // submission.
        field.CharacterFilter = static character => Rune.IsDigit(character) || character.Value == '-';
        field.Submitted += text =>
        {
            if (int.TryParse(text, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var number))
            {
                option.Value = number;
            }

            // Also runs after invalid input, which is thereby replaced by the option's current
            // value.
            ShowValue();
        };

        // The text must not change while the developer edits it.
        return setting.With(new PeriodicUpdate(() =>
        {
            if (Focus.Owner != field)
            {
                ShowValue();
            }
        }));

        void ShowValue() => field.Text = option.Value.ToString(CultureInfo.InvariantCulture);
    }
}
