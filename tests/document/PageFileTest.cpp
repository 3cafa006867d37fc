/*
 * Checks how a page is written to JSON and read back, above all when the JSON is damaged or holds
 * members that cannot be read. The fixture keeps the written form of a page in stored; most tests
 * alter that, read it and look at the page that results. Reading mends what can be made again,
 * such as the tree and the ids, and throws DecodingError where a required member is missing or of
 * the wrong kind.
 */
#include "Vantile/document/PageRecord.h"
#include "Vantile/items/GroupAdditionalInfo.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/VideoItem.h"
#include "platform/foundation/Coder.h"
#include "platform/foundation/DispatchQueue.h"
#include "tests/document/Pages.h"
#include "tests/support/TestClock.h"

#include <set>

using namespace Qt::StringLiterals;

namespace {

// Drops the key and, if there is a value, adds it anew at the end; std::nullopt thus stands for a
// missing member.
Value changed(const Value& page, const char* key, const std::optional<Value>& value) {
    std::vector<Value::Member> members(page.members().begin(), page.members().end());
    std::erase_if(members, [&](const auto& member) { return member.key.utf8() == key; });
    if (value) members.push_back({key, *value});
    return Value::object(members);
}

class PageFile : public testing::Test {
protected:
    PageFile() {
        page->addModel(makePhoto({0.1, 0.2, 0.3, 0.4}));
        addGroup(*page, u"group"_s, {makeDrawing({0.2, 0.2, 0.2, 0.2}), makePhoto({0.5, 0.5, 0.2, 0.2})});
        page->setBackdropModel(makePhoto({}));
        page->rootGroup->additionalInfo->isModelsLinked = false;
        page->currentTime = CMTime(1500, 1000);
        stored = Coder::write(*page);
    }
    static Ref<EditorModel> read(const Value& value) { return Coder::read<Ref<EditorModel>>(value); }

    const TestClock clock;
    const Ref<EditorModel> page = make<EditorModel>();
    Value stored;
};

TEST_F(PageFile, IsWrittenByAnotherThreadWhileThePageGoesOn) {
    const auto record = std::make_shared<const PageRecord>(page->record());
    // The page changes after the record is made and before it is written, so equality with stored
    // shows that the record does not see these changes. sync() waits for the result, which keeps
    // the captured reference valid.
    page->previewModels->front()->normFrame = CGRect(0, 0, 1, 1);
    page->removeModel(page->previewModels->back());
    EXPECT_EQ(DispatchQueue::global().sync([&] { return Coder::write(*record); }), stored);
}

TEST_F(PageFile, SaysWhatIsUnderWay) {
    const auto element = page->previewModels->front();
    element->modelChangeState = EditorPreviewModelState::editing;
    // A snapshot would give the text from before the open step; the file has to carry what is
    // being typed.
    element->additionalInfo->currentText = u"half a wo"_s;
    EXPECT_EQ(Coder::write(*page)["previewModels"].entries()[0]["additionalInfo"]["currentText"].text(), u"half a wo");
}

TEST_F(PageFile, RepairsItself) {
    EXPECT_EQ(difference(Coder::write(*read(stored)), stored), QString());

    // The tree is made anew, without groups.
    const auto flat = read(changed(stored, "rootGroup", 5));
    EXPECT_EQ(flat->rootGroup->previewModels->size(), 3u);
    EXPECT_EQ(flat->rootGroup->tree->back(), page->backdropModel->id);

    // A name that leads out of the folder is none.
    const auto moved = read(changed(stored, "pageID", "../../passwords"));
    // The name given has 15 characters, so a length of 36 means that another has taken its place.
    EXPECT_EQ(moved->pageID.size(), 36);

    // 2.5 seconds become 1500/600, while zero and negative times are raised to 1/1000 of a second.
    for (const auto& [seconds, expected] :
         {std::pair(2.5, CMTime(1500, 600)), {0.0, CMTime(1, 1000)}, {-1.0, CMTime(1, 1000)}})
        EXPECT_EQ(read(changed(stored, "currentTimeSeconds", seconds))->currentTime, expected);

    for (const char* required : {"canvasType", "editorFrame", "previewModels"}) {
        EXPECT_THROW(read(changed(stored, required, std::nullopt)), DecodingError) << required;
        EXPECT_THROW(read(changed(stored, required, "canvas7x7")), DecodingError) << required;
    }
}

TEST_F(PageFile, TwinsGetIdsOfTheirOwn) {
    // Two elements and the group of the others bear one id.
    const QByteArray shared = page->rootGroup->groups->front()->id.toUtf8();
    QByteArray text = writeJSON(stored);
    // Replacing in the raw text changes the ids in the trees along with those of the elements, so
    // an entry there no longer tells which of the three is meant.
    for (const int element : {0, 1})
        text.replace(page->previewModels->at(element)->id.toUtf8(), shared);
    const auto repaired = read(readJSON(text));
    std::set<QString> ids{repaired->rootGroup->groups->front()->id};
    for (const auto& model : repaired->previewModels.get()) {
        ids.insert(model->id);
        EXPECT_TRUE(repaired->groupWith(model->id)) << "it is in the tree";
    }
    // Three elements and one group make 4 distinct ids. Reading the repaired page again must
    // change nothing more, or its ids would differ at each opening.
    EXPECT_EQ(ids.size(), 4u);
    EXPECT_EQ(difference(Coder::write(*read(Coder::write(*repaired))), Coder::write(*repaired)), QString());
}

TEST_F(PageFile, ListsEachElementOnceWhateverItsTreeSays) {
    const QString photo = page->previewModels->front()->id, group = page->rootGroup->groups->front()->id;
    for (const QString& entry : {QString(), EditorGroupModel::rootID, group, photo}) {
        const auto damaged = page->record();
        // A fresh record takes the damage in each round, so the page itself stays whole for the
        // next. The group claims a photo from outside and also itself, which would loop if simply
        // followed.
        damaged.rootGroup->previewTree = {entry};
        damaged.rootGroup->groups->front()->previewTree = {photo, group};
        const auto repaired = read(Coder::write(damaged));
        std::multiset<QString> listed;
        for (const QString& row : repaired->rootGroup->rows())
            listed.insert(row);
        // Three elements, the group and the backdrop make 5; a multiset also counts a row that is
        // listed twice.
        EXPECT_EQ(listed.size(), 5u) << entry.toStdString();
        for (const auto& model : repaired->previewModels.get()) {
            EXPECT_EQ(listed.count(model->id), 1u) << entry.toStdString();
            EXPECT_TRUE(repaired->groupWith(model->id));
        }
    }
}

TEST_F(PageFile, KeepsALayerThatItCannotRead) {
    const Value unknown = readJSON(R"({"itemType": "hologram", "depth": 3})");
    const auto newer = read(changed(stored, "backdropModel", unknown));
    EXPECT_FALSE(newer->backdropModel);
    // What was not understood is written back just as it was read, until a new backdrop replaces
    // it.
    EXPECT_EQ(Coder::write(*newer)["backdropModel"], unknown);
    newer->setBackdropModel(makePhoto({}));
    EXPECT_EQ(Coder::write(*newer)["backdropModel"]["itemType"].text(), u"image");
}

TEST_F(PageFile, KeepsItsShapeWithoutTheFileOfItsBackground) {
    const auto settings = make<ItemAdditionalInfo>();
    const auto film = make<EditorPreviewModel>(make<VideoItem>("film.mov"), settings, CATransform3D(), CGRect());
    for (const auto& background : {makePhoto({}), film}) {
        const Value wide = changed(changed(stored, "canvasType", "original"), "originalRatio", 2.5);
        const auto reopened = read(changed(wide, "backgroundPreview", Coder::write(*background)));
        reopened->projectURL = QUrl::fromLocalFile("/nowhere");
        // The background finds no file here that could give a ratio, so the stored 2.5 has to
        // hold, and the photo keeps its height of 0.4.
        reopened->attachToProjectFolder();
        EXPECT_EQ(reopened->aspectRatio(), 2.5);
        EXPECT_NEAR(reopened->previewModels->front()->normFrame->height(), 0.4, 1e-12);
    }
}

TEST_F(PageFile, BackgroundsAndClipsFindEachOther) {
    const auto film = [](const char* name) {
        return make<EditorPreviewModel>(make<VideoItem>(QString::fromUtf8(name)), make<ItemAdditionalInfo>(),
                                        CATransform3D(), CGRect(0, 0, 1, 1));
    };
    const Value background = Coder::write(*film("old.mov"));
    const auto alone = read(changed(changed(stored, "backgroundPreview", background), "videoClips", std::nullopt));
    // Without a list of clips, the background's own film becomes the only one.
    ASSERT_EQ(alone->videoClips.size(), 1u);
    EXPECT_EQ(alone->videoClips[0], alone->backgroundModel->item);

    Value clips[] = {Coder::write(*make<VideoItem>("first.mov")), Coder::write(*make<VideoItem>("second.mov"))};
    const auto both = read(changed(changed(stored, "backgroundPreview", background), "videoClips", Value::list(clips)));
    ASSERT_EQ(both->videoClips.size(), 2u);
    // Where background and clips disagree, the clips win: old.mov gives way to first.mov, and the
    // background shares that very item.
    EXPECT_EQ(both->videoClips[0], both->backgroundModel->item);
    EXPECT_EQ(both->videoClips[0]->videoName, u"first.mov");
}

} // namespace
